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
/** A space stands for a place without a sign. */
const MORE_SIGNS = [
  '⊡⊞⊠□■⋅◊⧫↻↺⇌⇋⊟⊩⊪⊨',
  '↠↞⇇⇉⇈⇊↾⇂↿⇃↣↢⇆⇄↰↱',
  '⇝↭↫↬≗≿≳⪆⊸∴∵≑≜≾≲⪅',
  '⪕⪖⋞⋟≼≦⩽≶‵ ≓≒≽≧⩾≷',
  '⊏⊐⊳⊲⊵⊴★≬▼▶◀  △▲▽',
  '≖⋚⋛⪋⪌ ⇛⇚✓⊻⊼⩞∠∡∢∝',
  '⌣⌢⋐⋑⋓⋒⋏⋎⋋⋌⫅⫆≏≎⋘⋙',
  '⌜⌝ Ⓢ⋔∔∽⋍⌞⌟✠∁⊺⊚⊛⊝',
].join('');
const STRUCK_SIGNS = [
  '≨≩≰≱≮≯⊀⊁≨≩≰≱⪇⪈⋠⋡',
  '⋨⋩⋦⋧≰≱⪵⪶⪹⪺⪉⪊≁≇╱╲',
  '⊊⊋⊈⊉⫋⫌⫋⫌⊊⊋⊈⊉∦∤∤∦',
  '⊬⊮⊭⊯⋭⋬⋪⋫↚↛⇍⇏⇎↮⋇∅',
  '∄ABCDEFGHIJKLMNO',
  'PQRSTUVWXYZ     ',
  'Ⅎ⅁    ℧ð≂ℶℷℸ⋖⋗⋉⋊',
  '∣∥∖∼≈≊⪸⪷↶↷ϝϰkℏℏ∍',
].join('');
const FONTS: [name: RegExp, signs: string][] = [
  [/\+CMB?SY\d*$/, FORMULA_SIGNS],
  [/\+CMMIB?\d*$/, FORMULA_LETTERS],
  [/\+CMEX\d*$/, LARGE_SIGNS],
  [/\+MSAM\d*$/, MORE_SIGNS],
  [/\+MSBM\d*$/, STRUCK_SIGNS],
  [/\+CM(?!\w*TT)[A-Z]+\d*$/, TEXT],
];

/** What a PDF tells of a font's characters: by their codes, in a list that may have gaps. */
export type Told = { _map?: (string | undefined)[] };

/** The characters of a font for those that a PDF doesn't tell, which come as their codes. */
export function untoldBy(name: string, { _map: told = [] }: Told) {
  const signs = FONTS.find(([pattern]) => pattern.test(name))?.[1] ?? '';
  const known = new Set(told.filter((sign, code) => sign !== String.fromCharCode(code)));
  return new Map(
    [...signs].flatMap((sign, code): [string, string][] => {
      const given = String.fromCharCode(code);
      /** Where a font for formulas has no such sign at all, its code was taken for one. */
      const isTold = told[code] && (told[code] !== given || signs === TEXT || signs.includes(given));
      // A space may stand for itself, between words.
      const isItself = [given, sign].includes(' ') || given === sign;
      return isItself || isTold || known.has(given) ? [] : [[given, sign]];
    }),
  );
}
