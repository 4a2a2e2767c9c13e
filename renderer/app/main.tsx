// The page that every window loads. Its route stands in the address behind "#" and so survives a reload.

import '../ui/base.css'
import { createRoot } from 'react-dom/client'
import { HashRouter } from 'react-router'
import { guardDoubleClicks } from '../ui/doubleClicks'
import { keepFocus } from '../ui/keptFocus'
import { App } from './App'
import { loadFirstPage } from './routes'

guardDoubleClicks()
keepFocus()
loadFirstPage()

const root = document.getElementById('root')
if (!root) throw new Error('The page has no element with the id root')
createRoot(root).render(
  <HashRouter>
    <App />
  </HashRouter>,
)
