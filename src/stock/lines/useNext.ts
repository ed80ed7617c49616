import { nextTick, onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'

/** Leads on from a document that was saved, unless the person has left its page in the meantime. */
export function useNextPage() {
  const router = useRouter()
  let hasLeft = false
  onScopeDispose(() => (hasLeft = true))

  return async (path: string) => {
    // Lets the emptied form be drawn first, or leaving the page would ask about unsaved changes.
    await nextTick()
    if (!hasLeft) await router.push(path)
  }
}
