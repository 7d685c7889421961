const ORIENTATION = 0x112
const ENTRY_LENGTH = 12

/** Whether a photo says that it was taken with the camera turned. Browsers turn it back, and Word doesn't. */
export function isTurnedPhoto(file: Uint8Array): boolean {
  const view = new DataView(file.buffer, file.byteOffset, file.byteLength)
  try {
    for (let at = 2; view.getUint8(at) === 0xff; at += 2 + view.getUint16(at + 2)) {
      // "Exif" and two zeros go before a small TIFF file.
      if (view.getUint16(at) === 0xffe1 && view.getUint32(at + 4) === 0x45786966)
        return orientationIn(view, at + 10) > 1
    }
  } catch {
    // The data break off.
  }
  return false
}

/** By its first directory. */
function orientationIn(view: DataView, start: number): number {
  const isLittleEndian = view.getUint16(start) === 0x4949
  const directory = start + view.getUint32(start + 4, isLittleEndian)
  const count = view.getUint16(directory, isLittleEndian)
  for (let index = 0; index < count; index++) {
    const entry = directory + 2 + index * ENTRY_LENGTH
    if (view.getUint16(entry, isLittleEndian) === ORIENTATION) return view.getUint16(entry + 8, isLittleEndian)
  }
  return 1
}
