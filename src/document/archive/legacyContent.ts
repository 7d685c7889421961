const title = 'This map was made with a newer version'

const notes = [
  'This file cannot be opened here as it is. Changing and saving it with this program would lose its content. Please open it with a newer version.',
  'Diese Datei lässt sich hier nicht richtig öffnen. Wer sie mit diesem Programm ändert und sichert, verliert ihren Inhalt. Bitte öffnen Sie sie mit einer neueren Version.',
  "Ce fichier ne peut pas être ouvert normalement ici. Le modifier et l'enregistrer avec ce programme en ferait perdre le contenu. Veuillez l'ouvrir avec une version plus récente.",
  'このファイルはここでは正しく開けません。このプログラムで変更して保存すると内容が失われます。新しいバージョンで開いてください。',
  '此文件无法在此正常打开。用本程序修改并保存会丢失其内容。请使用更新的版本打开。',
  '此檔案無法在此正常開啟。用本程式修改並儲存會遺失其內容。請使用較新的版本開啟。',
]

const topics = notes.map((note, index) => `<topic id="note-${index + 1}"><title>${note}</title></topic>`).join('')

/** What a program that reads only the legacy format shows in place of the map: a warning in several languages. */
export const legacyContent = [
  '<?xml version="1.0" encoding="UTF-8" standalone="no"?>',
  '<vorl-content xmlns="urn:korva:vorl:xmlns:content:2.0" version="2.0"><sheet id="notice">',
  `<topic id="notice-root"><title>${title}</title><children><topics type="attached">${topics}</topics></children></topic>`,
  `<title>${title}</title></sheet></vorl-content>`,
].join('')
