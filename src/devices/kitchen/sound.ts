import { readStored, store } from '../common/storage'

const SOUND_KEY = 'kds_sound'
const TONES_HZ = [880, 1175]
const TONE_SECONDS = 0.22
/** A ramp cannot start or end at zero. */
const SILENT_GAIN = 0.0001
const LOUDEST_GAIN = 0.4

let isOn = readStored(SOUND_KEY) !== '0'
let audio: AudioContext | undefined

export function isSoundOn(): boolean {
  return isOn
}

export function toggleSound(): void {
  isOn = !isOn
  store(SOUND_KEY, isOn ? '1' : '0')
  beep()
}

/** A browser lets a page sound only after a tap, and only if it asks during that tap. */
export function unlockAudio(): void {
  try {
    audio ??= new AudioContext()
    if (audio.state !== 'running') audio.resume().catch(() => {})
  } catch {
    // A device without sound still shows the tickets.
  }
}

export function beep(): void {
  if (!isOn || !audio) return
  // A tablet that has slept comes back without its sound.
  unlockAudio()
  try {
    for (const [index, hertz] of TONES_HZ.entries()) playTone(audio, hertz, audio.currentTime + index * TONE_SECONDS)
  } catch {
    // As above.
  }
}

function playTone(context: AudioContext, hertz: number, start: number): void {
  const tone = context.createOscillator()
  const volume = context.createGain()
  tone.frequency.value = hertz
  volume.gain.setValueAtTime(SILENT_GAIN, start)
  volume.gain.exponentialRampToValueAtTime(LOUDEST_GAIN, start + 0.02)
  volume.gain.exponentialRampToValueAtTime(SILENT_GAIN, start + 0.2)
  tone.connect(volume).connect(context.destination)
  tone.start(start)
  tone.stop(start + TONE_SECONDS)
}
