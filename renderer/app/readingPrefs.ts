// How the user wants to read laws: type, lines and column. The style sheet reads the choices from the root element.

import { useCallback, useEffect, useState } from 'react'
import { asRecord } from '../../shared/base/asRecord'
import { keepChoice } from '../ui/keepChoice'
import { keepInPage, readFromPage } from '../ui/pageStorage'

const SIZES = ['compact', 'standard', 'large'] as const
const WIDTHS = ['standard', 'wide', 'full'] as const
const SPACINGS = ['tight', 'standard', 'loose'] as const
const FONTS = ['sans', 'serif'] as const

export type ReadingPrefs = {
  size: (typeof SIZES)[number]
  width: (typeof WIDTHS)[number]
  leading: (typeof SPACINGS)[number]
  spacing: (typeof SPACINGS)[number]
  font: (typeof FONTS)[number]
  justify: boolean
}

const READING_PREFS_KEY = 'kestrane-reading-prefs'
/** Where early versions kept these two. They are still written, and read when the record lacks them. */
const READING_SIZE_KEY = 'kestrane-reading-size'
const READING_WIDTH_KEY = 'kestrane-reading-width'

/** The preferences of this window, for the root of the page. Every choice is applied and stored at once. */
export function useReadingPrefs(): [ReadingPrefs, (choice: Partial<ReadingPrefs>) => void] {
  const [prefs, setPrefs] = useState(loadReadingPrefs)
  useEffect(() => applyReadingPrefs(prefs), [prefs])
  const choose = useCallback((choice: Partial<ReadingPrefs>) => {
    // Another window may have chosen something else since.
    const stored = { ...loadReadingPrefs(), ...choice }
    keepChoice(READING_PREFS_KEY, JSON.stringify(stored))
    saveReadingPrefs(stored)
    setPrefs((shown) => ({ ...shown, ...choice }))
  }, [])
  return [prefs, choose]
}

/** Whatever the page storage holds, every field is valid. */
export function loadReadingPrefs(): ReadingPrefs {
  const stored = asRecord(readFromPage(READING_PREFS_KEY))
  return {
    size: pickOption(stored.size ?? localStorage.getItem(READING_SIZE_KEY), SIZES, 'standard'),
    width: pickOption(stored.width ?? localStorage.getItem(READING_WIDTH_KEY), WIDTHS, 'standard'),
    leading: pickOption(stored.leading, SPACINGS, 'standard'),
    spacing: pickOption(stored.spacing, SPACINGS, 'standard'),
    font: pickOption(stored.font, FONTS, 'sans'),
    justify: stored.justify === true,
  }
}

export function saveReadingPrefs({ size, width, leading, spacing, font, justify }: ReadingPrefs): void {
  keepInPage(READING_PREFS_KEY, JSON.stringify({ size, width, leading, spacing, font, justify }))
  keepInPage(READING_SIZE_KEY, size)
  keepInPage(READING_WIDTH_KEY, width)
}

/** A field with its default has no attribute. */
export function applyReadingPrefs(prefs: ReadingPrefs): void {
  const { dataset } = document.documentElement
  const choices = {
    reading: prefs.size !== 'standard' && prefs.size,
    readingWidth: prefs.width !== 'standard' && prefs.width,
    readingLeading: prefs.leading !== 'standard' && prefs.leading,
    readingSpacing: prefs.spacing !== 'standard' && prefs.spacing,
    readingFont: prefs.font !== 'sans' && prefs.font,
    readingAlign: prefs.justify && 'justify',
  }
  for (const [name, choice] of Object.entries(choices)) {
    if (choice) dataset[name] = choice
    else delete dataset[name]
  }
}

function pickOption<Option>(value: unknown, allowed: readonly Option[], fallback: Option): Option {
  return allowed.find((option) => option === value) ?? fallback
}
