// A classic script of its own, loaded before the page's module: the first paint already has the right colours.

import { applyStoredTheme } from './theme'

applyStoredTheme()
