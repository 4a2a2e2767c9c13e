import { useContext } from 'react'
import { UNSAFE_NavigationContext } from 'react-router'

/** Opens a route like `useNavigate`, which draws its component again at every change of the address: for links that stand on
 *  a page by the thousand. */
export function useOpenRoute(): (route: string) => void {
  const { navigator } = useContext(UNSAFE_NavigationContext)
  return (route) => navigator.push(route)
}
