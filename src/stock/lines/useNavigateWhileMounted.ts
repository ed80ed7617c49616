import { nextTick, onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'

/** Returns a function that opens the next page after a save, unless the person has already left the form's page. */
export function useNavigateWhileMounted() {
  const router = useRouter()
  let hasLeft = false
  onScopeDispose(() => (hasLeft = true))

  return async (path: string) => {
    // If the caller has emptied its form, renders the empty form first, so that nobody is asked about unsaved changes.
    await nextTick()
    if (!hasLeft) await router.push(path)
  }
}
