/** What an item carries, by the namespace of its payload. */
export const XmlNamespace = {
  Base: 'ostrevan',
  Bookmark: 'ostrevan:bm',
  FeatureLayer: 'ostrevan:featureslayer',
  Gms: 'ostrevan:gms',
  Sitrep: 'ostrevan:sr',
  TeamList: 'ostrevan:tl',
  Whiteboard: 'ostrevan:wb',
} as const;
