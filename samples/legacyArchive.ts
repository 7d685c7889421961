// Archives of the legacy format, for tests and measurements. "workshop.korva" beside this file is
// `legacyArchiveOf(workshopEntries, { password: 'workshop' })`.

import { strToU8, zipSync } from 'fflate'
import { cryptography } from '../src/document/archive/cryptography'
import { generateOldKey } from '../src/io/archive/decryption'
import * as names from '../src/io/archive/vocabulary/entryNames'

/**
 * Keys are the paths inside the archive, and their order becomes the order of the manifest's
 * listing. Text is stored as UTF-8; bytes go in as they are.
 */
export type LegacyEntries = Readonly<Record<string, string | Uint8Array>>

interface Encryption {
  readonly password?: string
  /**
   * Has an effect only together with a password. The value is also written into the manifest word
   * for word, so it has to be the name by which a reader knows the derivation.
   */
  readonly keyDerivation?: 'PKCS12' | 'PBKDF2WithHmacSHA512'
}

/**
 * Used both to derive the key and as the manifest's iteration count. The two must agree, or a
 * reader that follows the manifest derives another key.
 */
const ITERATIONS = 1024

/** Its manifest lists all the entries. With a password they are encrypted, and the hint gives it away. */
export async function legacyArchiveOf(
  entries: LegacyEntries,
  { password, keyDerivation = 'PKCS12' }: Encryption = {},
): Promise<Uint8Array> {
  const files: Record<string, Uint8Array> = {}
  // Gathers one element per entry while the loop runs, so the manifest can only be put together
  // after it.
  let listing = ''
  for (const [path, content] of Object.entries(entries)) {
    let bytes = typeof content === 'string' ? strToU8(content) : content
    let encryptionData = ''
    // An empty password counts as none: the entries stay plain and get no encryption data.
    if (password) {
      // Drawn anew for each entry, so each has a key of its own even under one password. This also
      // makes the bytes of an encrypted archive differ from run to run.
      const [salt, iv] = [cryptography.randomBytes(8), cryptography.randomBytes(16)]
      // The manifest states a size of 128 whichever way is chosen, so a change of key length in
      // either call has to be made there too.
      const key = await (keyDerivation === 'PKCS12'
        ? generateOldKey(password, salt, ITERATIONS, 4)
        : cryptography.deriveKey(password, salt, ITERATIONS, 16))
      bytes = cryptography.encrypt(bytes, key, iv)
      // What a reader needs besides the password to undo the encryption of this one entry. Salt
      // and initialization vector are bytes, hence Base64 in the attributes.
      encryptionData = `<encryption-data><${names.M_ALGORITHM} algorithm-name="AES/CBC/PKCS5Padding"/>
        <${names.M_KEY_DERIVATION} key-derivation-name="${keyDerivation}" iteration-count="${ITERATIONS}" size="128"
          salt="${cryptography.toBase64(salt)}" iv="${cryptography.toBase64(iv)}"/></encryption-data>`
    }
    files[path] = bytes
    // The path goes into the attribute unescaped, so it must not hold quotes, ampersands or angle
    // brackets. Without a password the element is empty.
    listing += `<${names.M_FILE_ENTRY} ${names.M_FULL_PATH}="${path}">${encryptionData}</${names.M_FILE_ENTRY}>`
  }
  // For the password "workshop" the hint reads: it is 'workshop'. Without one the attribute is
  // there but empty. The password isn't escaped either, so it needs characters that an attribute
  // can hold.
  const manifest = `<manifest password-hint="${password ? `it is '${password}'` : ''}">${listing}</manifest>`
  // The manifest is stored unencrypted, since the salts needed for decryption are in it. It comes
  // last in the object, so it replaces an entry given under the same path.
  return zipSync({ ...files, [names.KORVA_PATH_MANIFEST]: strToU8(manifest) })
}

/**
 * Samples use these prefixes freely, as in svg:width or xlink:href. Both root elements declare
 * them, because content and styles are parsed as separate documents.
 */
const namespaces = `xmlns:fo="http://www.w3.org/1999/XSL/Format" xmlns:svg="http://www.w3.org/2000/svg"
  xmlns:xhtml="http://www.w3.org/1999/xhtml" xmlns:xlink="http://www.w3.org/1999/xlink"`

export const legacyContentOf = (sheets: string): string => `<vorl-content ${namespaces}>${sheets}</vorl-content>`

export const legacyStylesOf = (styles: string): string => `<vorl-styles ${namespaces}>${styles}</vorl-styles>`

/**
 * Brings its own children element, so it suits topics whose children are all attached, and it
 * nests: "throw" holds "centre" this way. The sample's root writes the element out by hand, as it
 * has summary and detached topics too.
 */
export const attached = (...topics: readonly string[]): string =>
  `<children><topics type="attached">${topics.join('')}</topics></children>`

/**
 * Title and rest are inserted as markup, so special characters in them must be escaped already.
 * The rest follows the title, such as a position or nested children.
 */
const topic = (id: string, title: string, rest = '') => `<topic id="${id}"><title>${title}</title>${rest}</topic>`

/**
 * A file of its own within the archive, so it declares the SVG namespace itself. Shapes are drawn
 * in coordinates from 0 to 60.
 */
const pictureOf = (shapes: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="60" height="60" viewBox="0 0 60 60">${shapes}</svg>`

/** A little of everything that the format can hold. */
export const workshopEntries: LegacyEntries = {
  [names.KORVA_PATH_CONTENT]: legacyContentOf(`<sheet id="old-sheet" theme="theme" style-id="paper">
    <topic id="root" structure-class="org.korva.ui.logic.right"><title svg:width="300">Pottery workshop</title>
      <notes><html><xhtml:p>Bring <xhtml:span style-id="strong">old clothes</xhtml:span> &amp; a towel.</xhtml:p>
        <xhtml:p><xhtml:a xlink:href="https://example.com/way">How to get there</xhtml:a></xhtml:p></html></notes>
      <children>
        <topics type="attached">
          <topic id="steps" style-id="clay"><title>Steps</title>
            <numbering number-format="org.korva.numbering.roman"/>
            ${attached(topic('knead', 'Knead'), topic('throw', 'Throw', attached(topic('centre', 'Centre the clay'))))}
          </topic>
          <topic id="bowl"><title>A bowl</title>
            <xhtml:img xhtml:src="zuq:attachments/bowl.svg" svg:width="60" svg:height="60" align="top"/>
            <labels><label>first piece</label></labels>
            <marker-refs><marker-ref marker-id="priority-1"/><marker-ref marker-id="kiln"/></marker-refs>
          </topic>
          <topic id="prices" xlink:href="zuq:attachments/prices.txt"><title>Prices</title></topic>
        </topics>
        <topics type="summary">${topic('saturday', 'On Saturday')}</topics>
        <topics type="detached">${topic('tea', 'Tea at four', '<position svg:x="0" svg:y="220"/>')}</topics>
      </children>
      <boundaries><boundary id="doing" range="(0,0)" style-id="frame"><title>By hand</title></boundary></boundaries>
      <summaries><summary id="both" range="(1,2)" topic-id="saturday"/></summaries>
    </topic>
    <title>sheet</title>
    <relationships><relationship id="then" end1="prices" end2="tea" style-id="arrow"><title>then</title></relationship></relationships>
  </sheet>`),
  [names.KORVA_PATH_STYLES]: legacyStylesOf(`
    <style id="paper" type="map"><map-properties svg:fill="#2b2622"/></style>
    <style id="clay" type="topic"><topic-properties svg:fill="#b5562f" fo:color="#ffffff" fo:font-weight="bold"/></style>
    <style id="frame" type="boundary"><boundary-properties line-color="#e0a47c" svg:fill="#6b4a36"/></style>
    <style id="arrow" type="relationship"><relationship-properties line-color="#e0a47c"/></style>
    <style id="strong" type="text"><text-properties fo:font-weight="bold"/></style>
    <style id="glaze" type="topic"><topic-properties svg:fill="#f2e3cf" fo:color="#2b2622" line-color="#e0a47c"/></style>
    <style id="theme" type="theme"><theme-properties>
      <default-style style-family="centralTopic" style-id="glaze"/><default-style style-family="mainTopic" style-id="glaze"/>
    </theme-properties></style>`),
  [names.KORVA_PATH_MARKERS]: `<marker-sheet><marker-group id="crafts">
    <marker id="kiln" name="Kiln" resource="kiln.svg"/></marker-group></marker-sheet>`,
  [names.KORVA_PATH_COMMNETS]: `<comments>
    <comment object-id="bowl" author="Ida" time="1700000000000"><content>Blue glaze?</content></comment></comments>`,
  'attachments/bowl.svg': pictureOf('<path d="M4 20h52a26 30 0 0 1-52 0z" fill="#3f7cac"/>'),
  'attachments/prices.txt': 'Clay: 4 a kilo\n',
  'markers/kiln.svg': pictureOf('<path d="M30 4 52 40a22 18 0 0 1-44 0z" fill="#f08a24"/>'),
}
