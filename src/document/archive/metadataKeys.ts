/** Metadata keys that the system reads and writes itself; a key is a flat path of names joined by "/". */
export const KnownMetaKey = {
  CreatorName: 'creator/name',
  CreatorVersion: 'creator/version',
  DataStructureVersion: 'dataStructureVersion',
  LayoutEngineVersion: 'layoutEngineVersion',
  ActiveSheetId: 'activeSheetId',
} as const
