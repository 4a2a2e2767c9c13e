import { Component, type ReactNode } from 'react'
import styles from './Frame.module.css'

type PageGuardProps = { pathname: string; children: ReactNode }

/** Keeps the frame standing when a page can't be drawn, so that the user can go on with another. */
export class PageGuard extends Component<PageGuardProps, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override componentDidUpdate({ pathname }: PageGuardProps) {
    if (this.state.hasFailed && pathname !== this.props.pathname) this.setState({ hasFailed: false })
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children
    return (
      <p role="alert" className={styles.failure}>
        这一页没能显示。先去别的页面再回来；仍然不行就重启Kestrane。
      </p>
    )
  }
}
