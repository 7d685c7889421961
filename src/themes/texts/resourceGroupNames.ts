/*
 * Holds the names of marker, sticker and illustration groups in six languages. A name is found by
 * its position in the row, in the order that TranslatedText sets, and languages without a column
 * get the first, English one.
 */
import type { TextTable } from './textTable'

/**
 * The keys are group ids and must match exactly. A translator returns an unknown key unchanged,
 * and the type checks that a row has six texts but not how its key is spelt.
 */
export const markerGroupNames: TextTable = {
  priority: ['Priority', 'Priorität', 'Priorité', '優先度', '优先级', '優先順序'],
  task: ['Progress', 'Fortschritt', 'Progression', '進捗', '进度', '進度'],
  flag: ['Flags', 'Flaggen', 'Drapeaux', '旗', '旗帜', '旗幟'],
  star: ['Stars', 'Sterne', 'Étoiles', '星', '星星', '星星'],
  'half-star': ['Half Stars', 'Halbe Sterne', 'Demi-étoiles', '半分の星', '半星', '半星'],
  people: ['People', 'Personen', 'Personnes', '人物', '人像', '人像'],
  tag: ['Tags', 'Etiketten', 'Étiquettes', 'タグ', '标签', '標籤'],
  smiley: ['Smileys', 'Smileys', 'Émoticônes', '顔文字', '表情', '表情'],
  arrow: ['Arrows', 'Pfeile', 'Flèches', '矢印', '箭头', '箭頭'],
  symbol: ['Symbols', 'Symbole', 'Symboles', '記号', '符号', '符號'],
  celebration: ['Celebration', 'Feiern', 'Fête', 'お祝い', '庆祝', '慶祝'],
  month: ['Months', 'Monate', 'Mois', '月', '月份', '月份'],
  week: ['Weekdays', 'Wochentage', 'Jours de la semaine', '曜日', '星期', '星期'],
  other: ['Other', 'Weitere', 'Autres', 'その他', '其他', '其他'],
}

export const stickerGroupNames: TextTable = {
  work: ['Work', 'Arbeit', 'Travail', '仕事', '工作', '工作'],
  animals: ['Animals', 'Tiere', 'Animaux', '動物', '动物', '動物'],
  food: ['Food', 'Essen', 'Nourriture', '食べ物', '美食', '美食'],
  nature: ['Nature', 'Natur', 'Nature', '自然', '自然', '自然'],
  travel: ['Travel', 'Reisen', 'Voyage', '旅行', '旅行', '旅行'],
}

/**
 * These keys are capitalized, unlike those of stickers: "Travel" here and "travel" there are
 * different keys.
 */
export const illustrationGroupNames: TextTable = {
  Work: ['Work', 'Arbeit', 'Travail', '仕事', '工作', '工作'],
  Study: ['Study', 'Lernen', 'Études', '学び', '学习', '學習'],
  Life: ['Life', 'Leben', 'Vie quotidienne', '暮らし', '生活', '生活'],
  Travel: ['Travel', 'Reisen', 'Voyage', '旅行', '旅行', '旅行'],
}
