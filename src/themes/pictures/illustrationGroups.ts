/*
 * Holds the picture catalogue that comes with the page and turns it, once at load, into the tree
 * of groups and images that a host's list also has. Ids, names, addresses and counts all come from
 * the keys, so renaming a key also changes the address of its file.
 */
import type { IllustrationNode } from './illustrations'

/** Each picture with the words by which people find it: English, German, French, Japanese and Chinese ones. */
const groups: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  Work: {
    presentation:
      'chart, report, Präsentation, Diagramm, présentation, graphique, 発表, グラフ, 演示, 图表, 簡報, 圖表',
    meeting: 'team, table, discussion, Besprechung, réunion, équipe, 会議, 会议, 讨论, 會議, 討論',
    launch: 'rocket, start, Rakete, Start, lancement, fusée, ロケット, 開始, 火箭, 启动, 啟動',
    goal: 'mountain, flag, success, Ziel, Erfolg, Berg, objectif, réussite, 目標, 成功, 目标',
    teamwork: 'puzzle, idea, together, Zusammenarbeit, Idee, coopération, idée, 協力, アイデア, 合作, 创意, 創意',
  },
  Study: {
    reading: 'book, lamp, Lesen, Buch, lecture, livre, 読書, 本, 阅读, 书, 閱讀, 書',
    experiment: 'science, laboratory, chemistry, Versuch, Labor, expérience, chimie, 実験, 科学, 实验, 實驗, 科學',
    graduation: 'diploma, university, Abschluss, Studium, diplôme, 卒業, 毕业, 畢業',
    stars: 'night, telescope, astronomy, Sterne, Nacht, étoiles, nuit, 星, 夜, 望遠鏡, 星空, 望远镜',
  },
  Life: {
    garden: 'flowers, water, summer, Garten, Blumen, jardin, fleurs, 庭, 花, 花园, 花園',
    home: 'house, family, Zuhause, Haus, maison, 家, 房子',
    workout: 'sport, health, weights, Training, Sport, Gesundheit, musculation, santé, 運動, 健康, 运动, 健身',
    party: 'birthday, friends, cake, Feier, Geburtstag, fête, anniversaire, 誕生日, パーティー, 生日, 聚会, 聚會',
  },
  Travel: {
    beach: 'sea, summer, holiday, Strand, Meer, Urlaub, plage, mer, vacances, 海, 夏, 海滩, 假期, 海灘',
    camping: 'tent, fire, mountains, Zelten, Lagerfeuer, tente, feu, キャンプ, 山, 露营, 篝火, 露營, 營火',
    city: 'buildings, street, car, Stadt, Gebäude, ville, immeubles, 都市, 街, 城市, 楼房, 樓房',
    flight: 'plane, journey, Flug, Flugzeug, vol, avion, 飛行機, 旅, 飞机, 飛機',
  },
}

/**
 * Only the first letter changes: "beach" becomes "Beach".
 */
const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/**
 * Groups and pictures keep the order in which they are written above.
 */
export const builtinIllustrationContent: readonly IllustrationNode[] = Object.entries(groups).map(
  ([name, pictures]) => {
    // Lower case for ids and folders, while the name keeps its capital: "launch" under "Work" gets
    // the id "work-launch" and the file "illustrations/work/launch.svg". The group in the id keeps
    // equal picture keys of two groups apart.
    const id = name.toLowerCase()
    // Words are split at a comma with one space; without the space two words would stay one tag.
    return {
      id,
      name,
      type: 'group',
      illustrationsCount: Object.keys(pictures).length,
      items: Object.entries(pictures).map(([picture, words]) => ({
        id: `${id}-${picture}`,
        name: capitalized(picture),
        type: 'image',
        host: 'local',
        original: `illustrations/${id}/${picture}.svg`,
        thumbnail: `illustrations/${id}/${picture}.svg`,
        tags: words.split(', '),
      })),
    }
  },
)
