// The second click of a double click was meant for what lay under the pointer at the first. Where the first has put another
// button there, such as the next row's bin or 停止 in the place of 开始, or a dialog above the page, the second does nothing.

const CONTROL = 'button, a, summary, label, input, [role="button"]'

let clicked: { control: Element; name: string } | null = null

/** Called once, before any part of the page listens. */
export function guardDoubleClicks(): void {
  window.addEventListener(
    'click',
    (event) => {
      const control = event.target instanceof Element ? findControl(event.target) : null
      const isSame = control === clicked?.control && control !== null && nameOf(control) === clicked.name
      if (event.detail < 2) clicked = control && { control, name: nameOf(control) }
      // Beside a dialog that the first has opened it would close it.
      else if ((control || clicked) && !isSame) {
        event.preventDefault()
        event.stopImmediatePropagation()
      }
    },
    { capture: true },
  )
}

/** A press on a label comes as two clicks, its own and the field's. */
function findControl(target: Element): Element | null {
  const control = target.closest(CONTROL)
  return control instanceof HTMLLabelElement ? (control.control ?? control) : control
}

function nameOf(control: Element): string {
  return `${control.getAttribute('aria-label')} ${control.textContent}`
}
