/**
 * Puts together, once when the module loads, the XML of a one-sheet document whose map is a
 * notice. The words in several languages become the lines of the root topic's title, each pair of
 * notices becomes a warning topic with its advice below it, and the final text sets these topics
 * under the root. Nothing is escaped on the way, so the texts themselves must be valid as XML
 * content.
 */
const title = ['Warning', '警告', 'Warnung', 'Avertissement', '경고'].join('\n')

/** In each language what is the matter, and what to do. */
const notices = [
  [
    'This file cannot be opened normally. Do not change and save it, or its content will be lost for good.',
    'Please open it with release 8 Update 3 or later.',
  ],
  ['此文件无法正常打开。请勿修改并保存，否则其内容将永久丢失。', '请使用 8 Update 3 或更新的版本打开。'],
  ['此檔案無法正常開啟。請勿修改並儲存，否則其內容將永久遺失。', '請使用 8 Update 3 或更新的版本開啟。'],
  [
    'このファイルは正しく開けません。変更して保存すると、内容が完全に失われます。',
    '8 Update 3 以降のバージョンで開いてください。',
  ],
  [
    'Diese Datei lässt sich nicht richtig öffnen. Ändern und sichern Sie sie nicht, sonst geht ihr Inhalt für immer verloren.',
    'Bitte öffnen Sie sie mit Version 8 Update 3 oder neuer.',
  ],
  [
    "Ce fichier ne peut pas être ouvert normalement. Ne le modifiez pas et ne l'enregistrez pas, ou son contenu sera perdu à jamais.",
    "Veuillez l'ouvrir avec la version 8 Update 3 ou une version ultérieure.",
  ],
  [
    '이 파일을 정상적으로 열 수 없습니다. 수정하여 저장하면 내용이 영구적으로 손실됩니다.',
    '8 Update 3 이상의 버전으로 여십시오.',
  ],
]

/**
 * Stands on the root element, the sheet and every topic; being constant, it keeps the text the
 * same each time.
 */
const stamp = 'modified-by="Korva" timestamp="1700000000000"'

/**
 * Takes finished markup and serves on two levels: for the advice under a warning, and for all
 * warnings under the root.
 */
const attached = (topics: string) => `<children><topics type="attached">${topics}</topics></children>`

/**
 * The index keeps the ids unique: the first pair gives warning-1 and advice-1.
 */
const topics = notices.map(
  ([warning, advice], index) =>
    `<topic id="warning-${index + 1}" ${stamp}><title svg:width="500">${warning}</title>` +
    `${attached(`<topic id="advice-${index + 1}" ${stamp}><title>${advice}</title></topic>`)}</topic>`,
)

/** What a program that reads only the legacy format shows in place of the map: a warning in several languages. */
export const legacyContent = [
  '<?xml version="1.0" encoding="UTF-8" standalone="no"?>',
  '<vorl-content xmlns="urn:korva:vorl:xmlns:content:2.0" xmlns:fo="http://www.w3.org/1999/XSL/Format"',
  ' xmlns:svg="http://www.w3.org/2000/svg" xmlns:xhtml="http://www.w3.org/1999/xhtml"',
  ` xmlns:xlink="http://www.w3.org/1999/xlink" ${stamp} version="2.0">`,
  `<sheet id="notice" ${stamp} theme="notice-theme">`,
  `<topic id="notice-root" ${stamp} structure-class="org.korva.ui.logic.right"><title>${title}</title>`,
  attached(topics.join('')),
  '<extensions><extension provider="org.korva.ui.map.unbalanced">',
  '<content><right-number>-1</right-number></content></extension></extensions></topic>',
  '<title>Sheet 1</title></sheet></vorl-content>',
].join('')
