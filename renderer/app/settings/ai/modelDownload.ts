// The download of a local model, some gigabytes. It goes on when the user leaves the settings.

import { create } from 'zustand'
import type { OllamaPullResult } from '../../../../shared/ai/settings'

export const useModelDownload = create(() => ({ isRunning: false, percent: 0 }))

export async function downloadModel(model: string): Promise<OllamaPullResult> {
  useModelDownload.setState({ isRunning: true, percent: 0 })
  const unsubscribe = kestrane.onOllamaPullProgress((progress) => {
    // Between its layers the service tells no sizes: the last figure stays.
    if (progress.model === model && progress.percent !== null) useModelDownload.setState({ percent: progress.percent })
  })
  try {
    return await kestrane.pullOllamaModel(model)
  } finally {
    unsubscribe()
    useModelDownload.setState({ isRunning: false })
  }
}
