/*
 * Opens a property with twenty photos of the largest allowed size and times two things: until the
 * photo section is there, and from scrolling to it until the first thumbnail shows. The picture is
 * drawn in the browser, padded to full size and written to the photo folder, with one database row
 * for each file. The rows are taken back at the end, and the folder is removed.
 */
import fs from 'node:fs'
import path from 'node:path'
import { photoFolder } from '../../../../src/main/services/backup/photoMirror'
import { MAX_PHOTO_BYTES } from '../../../../src/main/services/emlak/photos/propertyPhotoService'
import { clickAndWait, type Stopwatch } from '../../stopwatch'

const PHOTOS = 20
const SIZE = { width: 4800, height: 3600 }
const THUMBNAILS = '.photos img'

/** From the portfolio, on its first property. Once only: the page keeps its thumbnails. */
export async function measurePhotos(bench: Stopwatch): Promise<void> {
  const { ui, sql } = bench
  // The JPEG stands at the start and zeros fill the rest. A decoder stops at the end marker of the
  // picture, so the file has the full size and still opens.
  const photo = Buffer.alloc(MAX_PHOTO_BYTES)
  photo.write(await ui.evaluate(drawPicture, SIZE), 'base64')
  // The same order as the portfolio's list, so the photos belong to its first row, the one whose
  // Detail button `open` clicks.
  const insert = sql.prepare(`
    INSERT INTO property_photos (property_id, file_path, created_at)
    SELECT id, ?, created_at FROM real_estate_properties ORDER BY created_at DESC, id DESC LIMIT 1`)
  const open = async () => {
    const ms = await ui.getByRole('button', { name: 'Detail' }).first().evaluate(clickAndWait, '.photos')
    bench.print('open a property with 20 photos of 15 MiB', { ms })
    const start = performance.now()
    await ui.locator('.photos').scrollIntoViewIfNeeded()
    await ui.locator(THUMBNAILS).first().waitFor()
    return performance.now() - start
  }

  await bench.takingBack(['property_photos'], async () => {
    fs.mkdirSync(photoFolder(), { recursive: true })
    for (let number = 0; number < PHOTOS; number++) {
      fs.writeFileSync(path.join(photoFolder(), `${number}.jpg`), photo)
      insert.run(`${number}.jpg`)
    }
    await bench.measure('its first thumbnail', open, undefined, 1)
    await ui.getByRole('button', { name: 'Back to List' }).click()
    fs.rmSync(photoFolder(), { recursive: true })
  })
}

/** A JPEG in base 64. */
function drawPicture(size: typeof SIZE): string {
  // Runs inside the page, so it can use nothing but its argument and the browser's own objects.
  const canvas = Object.assign(document.createElement('canvas'), size)
  const context = canvas.getContext('2d')!
  for (let x = 0; x < size.width; x += 4) {
    context.fillStyle = `hsl(${x * 7} 60% 50%)`
    context.fillRect(x, 0, 4, size.height)
  }
  return canvas.toDataURL('image/jpeg').split(',')[1]!
}
