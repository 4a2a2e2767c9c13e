// The buttons of the program. A page has at most one primary button; what is rarely needed is quiet.

import { Star as StarIcon } from 'lucide-react'
import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import { classNames } from './classNames'
import styles from './Button.module.css'

export type ButtonVariant = 'primary' | 'secondary' | 'danger' | 'quiet'

type ButtonProps = ComponentProps<'button'> & {
  variant?: ButtonVariant
  /** For rows and cards full of text. */
  isSmall?: boolean
}

/**
 * Icon and text are its children. While it is disabled it is no stop for the Tab key, but the focus that it has stays: the
 * browser's own `disabled` would throw that away with every run that a button starts.
 */
export function Button({ variant, isSmall, className, disabled = false, onClick, ...attributes }: ButtonProps) {
  function click(event: MouseEvent<HTMLButtonElement>) {
    if (!disabled) return onClick?.(event)
    event.preventDefault()
    event.stopPropagation()
  }
  return (
    <button
      type="button"
      aria-disabled={disabled || undefined}
      tabIndex={disabled ? -1 : undefined}
      className={classNames(buttonClass(variant, isSmall), className)}
      onClick={click}
      {...attributes}
    />
  )
}

/** Gives a link the look of a button. */
export function buttonClass(variant: ButtonVariant = 'secondary', isSmall = false): string {
  return classNames(styles.button, styles[variant], isSmall && styles.small)
}

type IconButtonProps = Omit<ComponentProps<'button'>, 'children' | 'disabled'> & {
  icon: ReactNode
  /** The tooltip and the accessible name. */
  label: string
  /** A disabled button can still be reached, so that it can say why it is disabled. */
  isDisabled?: boolean
  disabledHint?: string
  /** For a button that stays pressed. */
  isActive?: boolean
  isSmall?: boolean
}

export function IconButton(props: IconButtonProps) {
  const { icon, label, isDisabled = false, disabledHint = label, isActive, isSmall, ...attributes } = props
  function click(event: MouseEvent<HTMLButtonElement>) {
    if (!isDisabled) attributes.onClick?.(event)
  }
  return (
    <button
      type="button"
      title={isDisabled ? disabledHint : label}
      aria-label={label}
      aria-disabled={isDisabled || undefined}
      aria-pressed={isActive}
      {...attributes}
      onClick={click}
      className={classNames(iconButtonClass, isSmall && styles.small, attributes.className)}
    >
      {icon}
    </button>
  )
}

type StarProps = Pick<IconButtonProps, 'label' | 'isSmall' | 'onClick'> & { isSet: boolean }

/** Set or not: the icon itself says so. */
export function Star({ isSet, ...attributes }: StarProps) {
  return <IconButton icon={<StarIcon />} isActive={isSet} className={styles.star} {...attributes} />
}

/** The look of an icon button, for menus that draw their own. */
export const iconButtonClass = classNames(styles.button, styles.quiet, styles.icon)
export const smallIconButtonClass = classNames(iconButtonClass, styles.small)
