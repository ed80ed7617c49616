import { nextTick, onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'

/** Returns a function that opens the next page after a save, unless the person has already left the form's page. */
export function useNavigateWhileMounted() {
  const router = useRouter()
  let hasLeft = false
  onScopeDispose(() => (hasLeft = true))

  return async (path: string) => {
    // Waits until Vue has updated the page. Otherwise, a form that the caller has just emptied would still count as
    // unsaved.
    await nextTick()
    if (!hasLeft) await router.push(path)
  }
}
