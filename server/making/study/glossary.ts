import type { Definition } from './definitions';
import { asked, type Told } from './fact';
import { partsOf } from './note-lines';
import type { Section } from './section';
import { allIn, nameOf, treeOf } from './sections';
import { passagesOf, sentencesOf } from './sentences';
import { isEnglish } from './words';

const GLOSSARY = /(?:名词(?:解释)?|术语表?|词汇表|glossary|terminology|acronyms|abbreviations)$/i;
/** Whether a heading promises that all below it explains terms. */
export const isGlossary = (title: string) => GLOSSARY.test(title);

/** "ABI: Application Binary Interface", "应收账款：…" */
const TERM = /^([^，。：:=＝]{1,40}?) ?(?:[：:=＝]| [-–—](?= )) ?(.{2,})$/u;
/** "See Account", "这两种…" and "ES: acento" explain nothing, and "要激活它，先…" tells how something is done. */
const UNEXPLAINED =
  /^(?:(?:see|this|these|it|in|on|if|when|to|for)\b|参[看见阅]|见|同|另见|这|要|当|在|如果|请|\p{Lu}{1,3}:|https?:)|[:：]$|\]\[/iu;
const STATEMENT = /, |有助于|\b(?:is|are|was|were|has|have|can|may|must|will|does)\b/i;
const REFERS = /^(?:参[看见阅]|见|同|另见)/;
/** So much is learnt of a term, unless its first sentence says more. */
const [ENOUGH, MOST] = [60, 250];

/** Whether a sentence says what a term is: "应付账款是…", "An account keeps…", "A library which…" */
function isAbout(name: string, sentence: string) {
  if (UNEXPLAINED.test(sentence) || !/\p{L}{2}/u.test(sentence)) return false;
  // It was left untranslated.
  if (/\p{Script=Han}/u.test(name) && isEnglish(sentence)) return false;
  if (!STATEMENT.test(sentence)) return true;
  const begins = sentence.slice(0, name.length + 6).toLowerCase();
  return /^an? /i.test(sentence) || begins.includes(name.slice(0, isEnglish(name) ? 4 : 2).toLowerCase());
}

/** A term with the first that is said of it. */
function explained(name: string, text: string, list: unknown, isSure = false): Told[] {
  const [first = '', second = ''] = sentencesOf(text);
  const goesOn = second && first.length < ENOUGH && !UNEXPLAINED.test(second);
  const meaning = goesOn ? first + (isEnglish(second) ? ' ' : '') + second : first;
  if (meaning === name || meaning.length > MOST || !(isSure || isAbout(name, first))) return [];
  const definition: Definition = { name, meaning, isSure: true };
  return [{ text: `${name}：${meaning}`, isAlone: true, list, ...asked(definition, 0, []) }];
}

export const termsIn = (lines: string[]) =>
  lines.flatMap(partsOf).flatMap((line) => {
    const [, name = '', text = ''] = TERM.exec(line) ?? [];
    // What stands before a colon is explained behind it: "恩格尔定律：在一个家庭里…"
    return name ? explained(name, text, lines, /\p{Script=Han}/u.test(text) && !REFERS.test(text)) : [];
  });

/** Fewer are a page about a glossary. */
const LEAST = 5;

/** What the smallest parts of glossaries explain, each below its own heading. */
export function termsOf(sections: Section[]) {
  const glossaries = treeOf(sections)
    .flatMap(allIn)
    .filter(({ title }) => isGlossary(nameOf(title)));
  const terms = glossaries.flatMap((glossary) => {
    const parts = allIn(glossary).filter(({ title, below }) => title && !below.length);
    const told = parts.flatMap(({ title, section }) => {
      const [passage] = passagesOf(section.text);
      const [term] = passage ? explained(nameOf(title), passage.text, glossary) : [];
      return term ? ([[section, term]] as const) : [];
    });
    return told.length >= LEAST && 2 * told.length > parts.length ? told : [];
  });
  return new Map(terms);
}
