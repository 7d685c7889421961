/*
 * Keeps the ids of the classic color themes by group, the colors that preview a group, and the
 * order in which groups appear. Each id is stored as text, followed by a blank and the word
 * "hidden" if it is not offered, and colorThemeGroupList turns that text into entries. The place
 * of an id within its group carries meaning, because the light and dark parts of a group are told
 * apart by it, with hidden ids counted too. An id is therefore retired by marking it, not by
 * deleting its row, which would move all later ones.
 */
import { CLASSIC_DEFAULT_COLOR_THEME_ID } from '../defaultThemes'
import { ColorThemeGroupName } from '../themeNames'

/** The ids of the classic color themes by group. Hidden ones are not offered, but older files may name them. */
const IDS = {
  'Vivid Light': [
    'e05d413a-8205-4a5a-8e22-653a0f5b8117',
    '80608567-d052-4bbe-8050-08eebbebb2ce hidden',
    '8da51f46-c310-4e9b-8df8-344f2c3e31ae hidden',
    'f10c6de7-d910-4609-a374-56f63df5af60',
    'd947aa06-f8cb-42db-8534-cd3ea8d415d8 hidden',
    '4a075a5b-9865-461c-a0d0-b6eac8160671',
    'aa993237-c21d-4ccb-8e39-11421ddad0de hidden',
    'bc38d71a-3d5b-4779-85cd-a8250f4a7532',
    '98c4e16d-be50-4219-bee6-2b7c0a90a8d1',
    '7583663e-5c35-4d46-8013-a535f181314c hidden',
    '316080a2-af89-4149-81c2-535c6bf81de1',
    '12063f70-c904-479b-adf5-1236bde0cfa3 hidden',
  ],
  'Vivid Dark': [
    'fa020019-3089-4dc8-bf16-92613ed55001',
    'df01d513-38fc-4dc2-8278-d50c6a135130 hidden',
    '735a52d4-ca85-49e2-b549-a58664770bcb hidden',
    '6f8195d4-f39e-482a-afff-0ae1681583d0',
    '705f7e7f-76db-4d8e-85a3-a973b1f9b10a',
    'e8ba2a22-3723-4f21-8f10-1649c2e3d28c hidden',
    'f51066be-8c20-4857-8d7f-52fcf86deee5 hidden',
    '206fba05-6207-45d1-8efb-daef0bc887a9',
    '417e5053-b0a3-4534-aec6-488af815bcc3 hidden',
    '305e5f99-7dd4-4d6e-a760-286b025e1c31',
    '8ed83283-f897-44b4-9760-988d5c42ceda hidden',
    '1b6b0cfd-94e7-4d98-b1e5-0a941d956c8b',
  ],
  'Vivid Colorful': [
    '4c9b43b9-f5d7-41ac-8e76-64a92eb690f6',
    'eb978e66-bd14-4b95-8b47-f2e79ee22ca2 hidden',
    '43400515-f4ea-45d6-88e1-3e2c54e5a982 hidden',
    '144bc4c6-7907-4c94-ac64-d1a672780975',
    '6c40e65f-36ce-4aeb-b7a1-a075dceb6bc4',
    '2452a12a-2058-4f2e-baa4-91d4bb2ac0e4 hidden',
    '12c417e3-501d-456d-b9c4-2dff36511f73 hidden',
    '4262d90c-8132-4902-872f-bec620a03aef hidden',
    'b0797032-82a4-48a6-a9d6-c7ea2f61f0ef',
    '3f5081f4-c842-4479-9bf0-c9524aad52fe',
    '30c99e08-2988-4daa-b169-b769bdff80b9',
    '0827a586-fd10-4382-9918-0155e704d12e hidden',
  ],
  'Light Grayish': [
    '7479edb0-cd00-4935-8942-668e3a18d55e hidden',
    'a8a3a3f8-de6b-43c6-9f10-259e176c4721',
    '4eeabb54-6cf5-481c-ac2b-241aece2db50 hidden',
    '589874b1-365e-45d0-85bf-137bd697569b',
    '0e5944c7-0d7c-4f96-9dd5-2c9bac3a1578 hidden',
    '3f889ac5-9e74-49dd-b4cf-fbe8b4b48066',
    '5c90bd62-4977-4f41-93da-46ec6f935f4c hidden',
    '5cc2c51f-1d59-44cb-952b-eae4aa07f3a1',
    'f5da2c55-a9b3-4064-b183-c1998d2d2c8b hidden',
    '01856bdb-ea78-4c8f-9e7e-9cf4764ee328',
    'bffe7783-4fa9-4385-a162-30ac2f9d362d hidden',
    'aaef1851-9cda-40fa-a371-a4859d4aa356',
  ],
  'Light Dark': [
    'c0a77d18-9383-4f72-b742-7f9be6a5a67f hidden',
    'b1edf1ce-cb85-493d-88e1-a47caa6c24a1',
    '2f55330b-d681-4b88-9269-276c6269e2c7 hidden',
    '67681e99-d444-411a-96aa-2dd254f66294',
    '5fd557bc-0fba-4480-be44-44d4d4c6a44c hidden',
    '0c29d43c-7703-45f4-8257-162e95eadc89',
    '6db7e3c6-1850-4945-a0a7-8fc93ad76be3 hidden',
    '8218c89e-97ad-44f5-afaf-66e61ade240c',
    '94bacd9b-74c4-40a6-b0ef-c2ee06dfd0a3 hidden',
    '197112fd-b7cf-4576-9400-b8fab54f2d6f',
    '319aaba0-1a4e-4b4c-b83a-c8c16a2113bc hidden',
    '55798f4e-b66b-409c-bf4d-cb1c2696da95',
  ],
  'Light Colorful': [
    'a24b3414-a508-4da1-97c4-749ccc90ad27 hidden',
    '284a2cfb-a3e6-4775-8395-70a39f576b73 hidden',
    'bf54f074-0b49-4007-b19c-135e6e49de15 hidden',
    '0d1f9990-68ae-47eb-ba9d-26494b8ffbcf',
    'e1fee183-4b40-4731-981d-8d1b9ebe5449 hidden',
    '2850be78-b977-461f-9526-182c4a4af2c8',
    '89dcc183-91e9-4a83-ab47-747362353b03 hidden',
    '35333fe8-fb29-4e04-b121-9d64a1acbcd9',
    'a8403667-168c-4e02-8eb2-539bb866f1e7 hidden',
    'a456ef16-1724-4b24-9db6-c3a18fc8602b',
    'd769894d-e3e1-41cc-93ab-9f260dc44541',
    '3afdd9a5-7768-495d-a42b-486723bf3fc7',
  ],
  Gray: [
    '0df8cd54-91cd-4160-9747-229e0171d358',
    'cdab15a6-d17e-41af-802e-a9d7c353b0ac',
    '3e8a7f6a-ca70-4942-8088-fc9126b09638',
    'b2199c71-bd9b-4b77-b4ce-01907d9fe0c7',
    '86060f1c-c8d1-47dd-9d85-8b200341fe45',
    '723815a9-c06c-412b-a7bd-9be493e18d96',
  ],
  Classic: [
    '0ded5a08-2094-483e-852e-7d0fab0c9cf6',
    'b8e12745-482f-4633-a704-77b4d91f4cfe hidden',
    '2d0dfcb9-8fa6-4ee3-a2de-19a3f10c7257',
    '3efb8747-cea3-45a5-9a92-2a83db8135f6 hidden',
    '05db3f7d-5a17-4a42-8198-f6b444089830',
    'f32556b3-30e9-4b3a-ba16-b2b821172214 hidden',
    '3d99443a-9c07-4c29-a2f8-36c52af438cc',
    'f079c1b6-809d-4e96-a846-bac157e0b71f',
    '9a56b3ee-cf69-4983-aff2-cb9e012abb50',
    '2266258b-4b66-419e-9256-730d5df5b427 hidden',
  ],
  'Classic Colorful': [
    '17ebd166-0e5d-4f89-b6f5-033748707e16',
    '02fa7487-4c92-47a4-8caa-3a0aa5fe1a73',
    '9591ee4f-ece8-42ac-b267-83b23d01ea9d hidden',
    '8e198523-2c23-4b07-b074-86e8edbf2b94 hidden',
    'ec3c5319-d776-4f9c-b514-cdc3ce21f8d8',
    'cce5fd14-214a-4c0c-934a-33b8ceda15ae',
    'e48a5858-41ed-4cae-9586-120a317f105c',
    '034b01c1-16c5-4cbb-9bd9-ec91eedc8180 hidden',
    '2b9fc63a-9c2d-4d22-a8a9-0075b22edc65',
    '0de9086c-67c5-4777-be4a-a6ea8779cb85 hidden',
  ],
  Mono: [
    '56cbeebc-e1c8-4fb5-97cd-33628fcb7630',
    'd3ed92b7-e409-411a-ad22-ad15bfd5cff1',
    '341646ed-9d68-4d2e-80a8-9e6b428972d7 hidden',
    'd36adc4f-be8a-4b01-9258-80e8c458381d',
    'd64f702b-ae7e-48ad-853f-9ed09c3a485b hidden',
    '57a613bd-f3dd-40ed-8c93-22e83db2e943 hidden',
    '3220c924-f0b8-45f3-8c01-123d656ae59e',
    '05fd175a-0055-4b8b-a42a-42d44a5498fb',
    'd4c35266-5fdf-4171-81ed-a8f1cac4cca1 hidden',
    '5f222841-a675-4324-92cb-af12e3e30349',
  ],
  Rainbow: [
    'e11694a8-b2e6-46a7-9cc8-52985e175aa5',
    'a5c58086-262f-4750-ac76-a9a45d21883b hidden',
    'f7ad81e6-c222-490f-abfa-7d79f8a4c7d8',
    '4d7ab769-f439-46db-9cde-76844dd97aa2',
    '722a8f54-792e-4dfd-a0a7-05a62285b856 hidden',
    '3c5253a3-9bc9-4e59-beb2-08143296d9bf',
    'a33ee4c3-0fde-45ba-8157-5eb369f79e68',
    'ad92e2f2-0ce9-4c5a-8655-daf72076fe37',
  ],
} as const

/**
 * Derived from the table, so a new group there widens this type, and code that must cover all
 * groups, such as a record keyed by it, stops compiling until the group is added.
 */
export type ClassicGroupName = keyof typeof IDS

/** Six colors that stand for a group in lists. Two groups are never offered and have none. */
const PREVIEW_COLORS: ReadonlyMap<string, string> = new Map([
  ['Classic', '#3949AB #E53935 #C0CA33 #00897B #1E88E5 #8E24AA'],
  ['Classic Colorful', '#2196F3 #3F51B5 #F44336 #FF9800 #CDDC39 #009688'],
  ['Vivid Light', '#982B3C #AE942F #307047 #225373 #19417C #5A2866'],
  ['Vivid Dark', '#DF7474 #F4D956 #BAC74C #4396B5 #7574B7 #C36D8D'],
  ['Vivid Colorful', '#BF3E4C #E8CA43 #ACBA3A #255AA0 #514A9B #783B86'],
  ['Light Grayish', '#BDACA6 #C5BEA4 #A2B5A6 #A2B3B8 #A2A2AE #BAADB0'],
  ['Light Colorful', '#A79552 #5C8668 #38697B #545279 #674B6F #835264'],
  ['Gray', '#FFFFFF #EDEDED #D3D3D3 #393939 #202020 #080808'],
  ['Mono', '#E15241 #F19D38 #67AD5B #4994EC #4350AF #D63864'],
])

/**
 * Takes any string, since callers also pass the theme name of a record. A name without preview
 * colors gives an empty list, not an error: for 'Light Dark', colorListOfColorTheme in
 * colorThemeLookup is then left with white and black only. Splitting makes a new array on each
 * call, so callers share none.
 */
export function classicGroupPreviewColors(group: string): readonly string[] {
  return PREVIEW_COLORS.get(group)?.split(' ') ?? []
}

/**
 * What the stored text and its place say about one theme, spelled out. The entry holds no colors;
 * they are found through its id.
 */
export interface ColorThemeGroupEntry {
  readonly id: string
  /** The group, and a part of it where it has parts. */
  readonly tags: readonly string[]
  /**
   * Either true or absent, so that a filter on `!entry.hidden` keeps what is offered.
   */
  readonly hidden?: true
  /** Entries with an index are offered before all others, in ascending order. */
  readonly index?: number
}

/**
 * Returns hidden entries as well, in stored order, and leaves both filtering and sorting to the
 * caller. getColorThemeOrderList does the two for the lists on offer; whoever looks up an id from
 * an older file needs the hidden ones.
 */
export function colorThemeGroupList(group: ClassicGroupName): readonly ColorThemeGroupEntry[] {
  return IDS[group].map((text, at) => {
    // A text with a blank splits into the id and a second word, and any second word at all marks
    // the entry as hidden. Without a blank that word is undefined.
    const [id = '', hidden] = text.split(' ')
    // Optional fields are spread in only when they apply, so other entries lack the key
    // altogether. Only the default theme gets an index, which brings it to the front of its group
    // wherever it is stored.
    return {
      id,
      tags: [group, ...partOf(group, at)],
      ...(hidden ? { hidden: true } : {}),
      ...(id === CLASSIC_DEFAULT_COLOR_THEME_ID ? { index: 0 } : {}),
    }
  })
}

/**
 * The position counts from 0 and includes hidden ids. In 'Gray' the first three are light; in
 * 'Rainbow' positions 0 to 5 are light, two of them hidden, and 6 and 7 dark. The same limits, 3
 * and 6, decide in classicDesigns which colors are computed, so a change to one of them has to be
 * made in both places or the tag contradicts the look.
 */
function partOf(group: ClassicGroupName, at: number): readonly string[] {
  if (group === ColorThemeGroupName.Gray) return [at < 3 ? ColorThemeGroupName.GrayLight : ColorThemeGroupName.GrayDark]
  if (group === ColorThemeGroupName.RainBow) return [at < 6 ? 'Rainbow Light' : 'Rainbow Dark']
  return []
}

/**
 * All groups in display order, which differs from the order in the table. The type rejects a
 * misspelled name but does not notice a missing one, so a new group has to be added here by hand.
 * The order on offer is this list without two groups, and moving a name here moves it there as
 * well.
 */
export const CLASSIC_GROUP_NAMES: readonly ClassicGroupName[] = [
  'Classic',
  'Classic Colorful',
  'Vivid Light',
  'Vivid Dark',
  'Vivid Colorful',
  'Light Grayish',
  'Light Dark',
  'Light Colorful',
  'Gray',
  'Mono',
  'Rainbow',
]

/** The groups that are offered, in their order. */
export const CLASSIC_COLOR_GROUP_ORDER = CLASSIC_GROUP_NAMES.filter(
  group => group !== ColorThemeGroupName.LightDark && group !== ColorThemeGroupName.RainBow,
)
