/** What the oldest fonts for formulas have in the places of ASCII, sixteen to a line. */
const FORMULA_SIGNS = [
  '−·×∗÷⋄±∓⊕⊖⊗⊘⊙◯◦•',
  '≍≡⊆⊇≤≥≼≽∼≈⊂⊃≪≫≺≻',
  '←→↑↓↔↗↘≃⇐⇒⇑⇓⇔↖↙∝',
  '′∞∈∋△▽̸↦∀∃¬∅ℜℑ⊤⊥',
  'ℵABCDEFGHIJKLMNO',
  'PQRSTUVWXYZ∪∩⊎∧∨',
  '⊢⊣⌊⌋⌈⌉{}⟨⟩|∥↕⇕\\≀',
  '√⨿∇∫⊔⊓⊑⊒§†‡¶♣♢♡♠',
].join('');
const FORMULA_LETTERS = [
  'ΓΔΘΛΞΠΣΥΦΨΩαβγδϵ',
  'ζηθικλμνξπρστυϕχ',
  'ψωεϑϖϱςφ↼↽⇀⇁‘’▹◃',
  '0123456789.,</>⋆',
  '∂ABCDEFGHIJKLMNO',
  'PQRSTUVWXYZ♭♮♯⌣⌢',
  'ℓabcdefghijklmno',
  'pqrstuvwxyzıȷ℘⃗⁀',
].join('');
const LARGE_SIGNS = [
  '()[]⌊⌋⌈⌉{}⟨⟩|∥/\\',
  '()()[]⌊⌋⌈⌉{}⟨⟩/\\',
  '()[]⌊⌋⌈⌉{}⟨⟩/\\/\\',
  '⎛⎞⎡⎤⎣⎦⎢⎥⎧⎫⎩⎭⎨⎬⎪⏐',
  '⎝⎠⎜⎟⟨⟩⊔⊔∮∮⊙⊙⊕⊕⊗⊗',
  '∑∏∫⋃⋂⊎⋀⋁∑∏∫⋃⋂⊎⋀⋁',
  '∐∐ˆˆˆ˜˜˜[]⌊⌋⌈⌉{}',
  '√√√√√⎷⎡⎡↑↓⎧⎫⎩⎭⇑⇓',
].join('');
const TEXT = [
  'ΓΔΘΛΞΠΣΥΦΨΩﬀﬁﬂﬃﬄ',
  'ıȷ`´ˇ˘¯˚¸ßæœøÆŒØ',
  ' !”#$%&’()*+,-./',
  '0123456789:;¡=¿?',
  '@ABCDEFGHIJKLMNO',
  'PQRSTUVWXYZ[“]ˆ˙',
  '‘abcdefghijklmno',
  'pqrstuvwxyz–—˝˜¨',
].join('');
const FONTS: [name: RegExp, signs: string][] = [
  [/\+CMB?SY\d*$/, FORMULA_SIGNS],
  [/\+CMMIB?\d*$/, FORMULA_LETTERS],
  [/\+CMEX\d*$/, LARGE_SIGNS],
  [/\+CM(?!\w*TT)[A-Z]+\d*$/, TEXT],
];

/** What a PDF tells of a font's characters: by their codes, in a list that may have gaps. */
export type Told = { _map?: (string | undefined)[] };

/** The characters of a font for those that a PDF doesn't tell, which come as their codes. */
export function untoldBy(name: string, { _map: told = [] }: Told) {
  const signs = FONTS.find(([pattern]) => pattern.test(name))?.[1] ?? '';
  const known = new Set(told);
  return new Map(
    [...signs].flatMap((sign, code): [string, string][] => {
      const given = String.fromCharCode(code);
      // A space may stand for itself, between words.
      return given === ' ' || given === sign || told[code] || known.has(given) ? [] : [[given, sign]];
    }),
  );
}
