import { type ChangeEvent, type CompositionEvent, useState } from 'react'

/**
 * The attributes of an input that searches while it is typed into. `onChange` gets words, never the letters from which an
 * input method still makes them: until then the last search stands.
 */
export function useSearchInput(value: string, onChange: (value: string) => void) {
  const [composed, setComposed] = useState<string | null>(null)
  return {
    value: composed ?? value,
    onChange({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) {
      if (nativeEvent instanceof InputEvent && nativeEvent.isComposing) setComposed(target.value)
      else {
        // Some input methods end a composition without a word.
        setComposed(null)
        onChange(target.value)
      }
    },
    onCompositionEnd({ currentTarget }: CompositionEvent<HTMLInputElement>) {
      setComposed(null)
      onChange(currentTarget.value)
    },
  }
}
