/** Turns a photo's file into what an `<img>` shows. Both fail for a file that is no picture, or too large a one. */

type Size = { width: number; height: number }

/** A picture takes four bytes of memory for each pixel once it is drawn, however small its file. */
const MAX_PIXELS = 120_000_000
/** Twice its frame, for sharp screens. */
const THUMBNAIL = { width: 240, height: 180 }
/** Smoothing a whole photo holds the page for 100 ms, so it is first thinned out to this multiple of its thumbnail. */
const ROUGH_FACTOR = 4
/** Loading 15 MiB holds the page as long, and nearly every file tells its size at the start. */
const HEAD_BYTES = 256 * 1024

/** The address holds the file in memory until it is revoked. */
export async function wholePicture(file: Blob): Promise<string> {
  await measure(file)
  return URL.createObjectURL(file)
}

/** The middle of the picture as a data URL of some 12 KB. */
export async function shrunkPicture(file: Blob): Promise<string> {
  const { width, height } = await measure(file)
  const scale = Math.max(THUMBNAIL.width / width, THUMBNAIL.height / height)
  const roughScale = Math.min(scale * ROUGH_FACTOR, 1)
  // Unlike drawing an image element, this decodes beside the page's thread.
  const bitmap = await createImageBitmap(file, {
    resizeWidth: Math.ceil(width * roughScale),
    resizeHeight: Math.ceil(height * roughScale),
    resizeQuality: 'low',
  })
  const canvas = Object.assign(document.createElement('canvas'), THUMBNAIL)
  const context = canvas.getContext('2d')!
  // A JPEG would be black where the picture is transparent.
  context.fillStyle = 'white'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.imageSmoothingQuality = 'high'
  context.translate(canvas.width / 2, canvas.height / 2)
  context.drawImage(bitmap, (-width * scale) / 2, (-height * scale) / 2, width * scale, height * scale)
  bitmap.close()
  return canvas.toDataURL('image/jpeg', 0.85)
}

async function measure(file: Blob): Promise<Size> {
  const size = await readSize(file.slice(0, HEAD_BYTES, file.type)).catch(() => readSize(file))
  if (size.width * size.height > MAX_PIXELS) throw new Error('The picture is too large to be drawn')
  return size
}

/** Upright, as the camera meant it. Loading an image reads its size and decodes none of its pixels. */
async function readSize(file: Blob): Promise<Size> {
  const image = new Image()
  const address = URL.createObjectURL(file)
  await new Promise((resolve, reject) => {
    Object.assign(image, { onload: resolve, onerror: reject, src: address })
  }).finally(() => URL.revokeObjectURL(address))
  return { width: image.naturalWidth, height: image.naturalHeight }
}
