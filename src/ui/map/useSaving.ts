import { onScopeDispose, ref } from 'vue'

const SAVING_MS = 300 // minimum, so that the text can be read
const SAVED_MS = 2000

/** Saves the game, and tells a button what to say meanwhile. It says "saved" only if that is true. */
export function useSaving(save: () => Promise<boolean>) {
  const saveStatus = ref<'saving' | 'saved' | null>(null)
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  async function saveGame() {
    if (saveStatus.value === 'saving') return
    clearTimeout(timer)
    saveStatus.value = 'saving'
    const [isSaved] = await Promise.all([save(), new Promise((resolve) => setTimeout(resolve, SAVING_MS))])
    saveStatus.value = isSaved ? 'saved' : null
    timer = setTimeout(() => {
      saveStatus.value = null
    }, SAVED_MS)
  }

  return { saveStatus, saveGame }
}
