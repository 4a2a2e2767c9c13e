// Lets every test begin with the stores as a page begins with them.

import type * as Zustand from 'zustand'

type Store = Zustand.StoreApi<unknown>
type Initializer = Zustand.StateCreator<unknown>

const stores = new Set<Store>()

export function resetStores(): void {
  for (const store of stores) store.setState(store.getInitialState(), true)
}

/** The library as it is, but each store that it makes is remembered here. */
export function rememberStores(zustand: typeof Zustand): object {
  const remember = (make: (initializer: Initializer) => Store) => (initializer: Initializer) => {
    const store = make(initializer)
    stores.add(store)
    return store
  }
  // Both are called with their function, or empty with the function in a second call.
  const both = (make: (initializer: Initializer) => Store) => (initializer?: Initializer) =>
    initializer ? remember(make)(initializer) : remember(make)
  return { ...zustand, create: both(zustand.create), createStore: both(zustand.createStore) }
}
