import { ChevronRight } from 'lucide-react'
import { type ComponentProps, Fragment } from 'react'
import { classNames } from '../ui/classNames'
import styles from './ArticlePathBreadcrumb.module.css'

type ArticlePathBreadcrumbProps = ComponentProps<'nav'> & { path: string[] }

/** Where an article stands in its law, from the outermost heading down. The reader finds a selection in it by its mark. */
export function ArticlePathBreadcrumb({ path, className, ...attributes }: ArticlePathBreadcrumbProps) {
  if (path.length === 0) return null
  return (
    <nav aria-label="法条层级" data-article-path className={classNames(styles.path, className)} {...attributes}>
      {path.map((title, level) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a level is its place.
        <Fragment key={level}>
          {level > 0 && <ChevronRight aria-hidden="true" />}
          <span title={title}>{title}</span>
        </Fragment>
      ))}
    </nav>
  )
}
