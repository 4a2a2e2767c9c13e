// Every shared piece in its states, for whoever builds or changes one. Not part of the program: `npx vite` in the
// repository's folder serves it under /renderer/ui/gallery/.

import { createRoot } from 'react-dom/client'
import '../base.css'
import { Gallery } from './Gallery'

const root = document.getElementById('root')
if (root) createRoot(root).render(<Gallery />)
