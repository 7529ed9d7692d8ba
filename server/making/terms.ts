import type { Fact } from './facts';
import { numbersIn } from './numbers';
import { isPerson } from './people';
import { nameOf, type Section } from './sections';
import { isKnown, rarityOf, type Word, wordsOf } from './words';

/** Something that a sentence can be asked for. The weight says how well. */
export type Term = {
  text: string;
  at: number;
  tag: string;
  weight: number;
  /** The sentence tells what it is. */
  isExplained?: boolean;
};
/** Things of a kind that a sentence names one after the other: "核膜、染色质和核仁". */
export type Row = { text: string; at: number; members: Term[] };

const LONGEST = 12;
/** Rarer than the words that every textbook has, whatever it is about. */
const RARE = 7.8;
const PROPER = /^(?:n[rsz]|t)/;
const RARE_PROPER = 5;

/** Where a text gives a thing its name. */
const NAMING =
  /(?:叫[做作]?|称[为作]|称之为|[又也亦俗史世统简]称为?|名为|定义为)([\p{L}\d·]{2,8})(?=[，。；、（和]|$)|[“《]([\p{L}\d·]{2,12})[”》]|\*\*([\p{L}\d·]{2,12})\*\*|^(?:[-*•]\s*|\d+[.、)）]\s*)?([\p{L}\d·]{2,8})：/gmu;
/** "线粒体是…", "诉讼时效是指…" */
const EXPLAINED = /(?<=^|[，。；])([\p{L}\d·]{2,12}?)(?:是指|指的是|指|就是|是|叫)/gmu;
const NOUN = /^(?:n|l$|j|eng|s$|t$|vn|an$|g$|x$|i$)/;
const FUNCTION = /^(?:[cdpruyeqf]|uj|ul|uz|ug)/;
/** Single characters that end a name, and that a dictionary knows as something else. */
const TAIL = /^[层体性式型法化期]$/;
/** They say where or when, whatever the dictionary says. */
const PLACING = /^(?:[内外上中下里时后前间当]|先后|当时|以前|以后|后来|之.+|.+[时后])$/;

export type Vocabulary = ReturnType<typeof vocabularyOf>;

/** The names and nouns that a text turns on. */
export function vocabularyOf(sections: Section[], facts: Fact[]) {
  const whole = sections.map(({ title, text }) => `${title}\n${text}`).join('\n');
  const names = namesIn(sections, whole);
  const runs = new Map(facts.map((fact) => [fact, nounRuns(piecesOf(fact.words, names))]));
  const counts = new Map<string, number>();
  const add = (text: string) => counts.set(text, (counts.get(text) ?? 0) + 1);
  for (const run of [...runs.values()].flat()) {
    if (run.length > 1) add(textOf(run));
    for (const { text } of run) add(text);
  }

  const countOf = (text: string) => counts.get(text) ?? 0;
  const weightOf = (text: string, rarity: number) =>
    rarity + 2 * Math.log2(Math.max(1, countOf(text))) + (names.has(text) ? 3 : 0);

  function termOf(run: Piece[]): Term[] {
    const [first, last] = [run[0], run[run.length - 1]];
    if (!first || !last) return [];
    const before = run[run.length - 2];
    // "高僧玄奘"
    if (before && isPerson(last) && !isPerson(before)) return termOf([last]);
    // "法定代理人代理"
    if (before?.text.includes(last.text)) return [];
    const text = textOf(run);
    if (text.length < 2 || text.length > LONGEST || (run.length > 1 && countOf(text) < 2)) return [];
    if (run.length === 1 && !last.isNamed && !isSure(last, countOf(text))) return [];
    const rarity = Math.max(...run.map((piece) => (piece.isNamed ? 9 : rarityOf(piece.text))));
    if (
      rarity < (PROPER.test(last.tag) ? RARE_PROPER : RARE) ||
      (text.length > 3 && !first.isNamed && !endsInNoun(text))
    )
      return [];
    return [{ text, at: first.at, tag: last.tag, weight: weightOf(text, rarity) }];
  }

  const numbersOf = ({ text }: Fact): Term[] =>
    numbersIn(text).map((number) => ({ text: number, at: text.indexOf(number), tag: 'm', weight: 10 }));
  const termsOf = (fact: Fact) => [...(runs.get(fact) ?? []).flatMap(termOf), ...numbersOf(fact)];

  function rowsOf({ text }: Fact, found: Piece[][]): Row[] {
    const rows: (Row & { isSure: boolean })[] = [];
    for (const run of found) {
      const [piece] = run;
      if (!piece) continue;
      const member = { text: textOf(run), at: piece.at, tag: piece.tag, weight: 0 };
      const isSure = run.length === 1 || countOf(member.text) > 1;
      let row = rows.at(-1);
      if (row && LISTED.test(text.slice(row.at + row.text.length, member.at))) {
        row.members.push(member);
        row.isSure &&= isSure;
      } else {
        row = { text: '', at: member.at, members: [member], isSure };
        rows.push(row);
      }
      row.text = text.slice(row.at, member.at + member.text.length);
    }
    const isWhole = ({ at, text: row, members }: Row) => {
      const [before, after] = [text.slice(0, at), text.slice(at + row.length)];
      // "…履行义务、权利人提起诉讼" lists no things, but what is done.
      const isThing = /(?:^|[，：由把被将对从在与为])$/.test(before) || /^(?:[，。；”》的等]|$)/.test(after);
      return (
        isThing &&
        !/[、和与及或]$/.test(before) &&
        !/^[、和与及或]/.test(after) &&
        members.every((member) => text.split(member.text).length === 2)
      );
    };
    return rows.filter((row) => row.isSure && row.members.length > 1 && isWhole(row));
  }

  return {
    countOf,
    terms: new Map(facts.map((fact) => [fact, termsOf(fact)])),
    rows: new Map(facts.map((fact) => [fact, rowsOf(fact, runs.get(fact) ?? [])])),
  };
}

const LISTED = /^(?:[”》]?[、和与及或]|以及|或者)+[“《]?$/;

const NAMED = /(?:叫[做作]?|称[为作]|称之为|[又也亦俗史世统简]称为?|名为|尊为|誉为|即)[“《]?$/;

/** The terms that a sentence leaves no doubt about, the best first: what it explains or names before what it mentions. */
export function askedIn({ text }: Fact, terms: Term[]): Term[] {
  return terms
    .filter((term) => text.split(term.text).length === 2)
    .map((term) => {
      const role = roleOf(text, term);
      return {
        ...term,
        weight: term.weight + 2 * role,
        isExplained: role === EXPLAINS && CONCEPT.test(term.tag),
      };
    })
    .filter(({ weight }) => weight >= WEIGHTY)
    .sort((one, other) => other.weight - one.weight);
}

/** Whatever weighs less was only said in passing. */
const WEIGHTY = 12;
const EXPLAINS = 6;
/** Nobody asks what a person or a place is. */
const CONCEPT = /^(?:n|nz|l|vn|j|i)$/;

function roleOf(text: string, term: Term) {
  const before = text.slice(0, term.at);
  const after = text.slice(term.at + term.text.length);
  const opens = !before || /[，：]$/.test(before);
  if (NAMED.test(before) || (opens && /^(?:是(?!由)|指|：)/.test(after))) return EXPLAINS;
  // One of several that are said the same of.
  if ((opens && /^[、和与及]/.test(after)) || /^(?:[^，是有为]{1,12}[、和与及])+$/.test(before)) return -2;
  if (/^时/.test(after)) return 0;
  if (opens) return before ? 3 : 4;
  if (term.tag === 'm' && /[为是约达到满过取占]$/.test(before)) return 3;
  return isPerson(term) ? 3 : /^的/.test(after) ? 0 : 1;
}

/** Verbs that the dictionary also takes for nouns, and words that it doesn't know, are cut wrongly too often. */
const isSure = (piece: Piece, times: number) =>
  piece.tag !== 'vn' && (isKnown(piece.text) || isPerson(piece) || times > 2 || /^\w/.test(piece.text));

/** "清晰可见" is no name, "化学反应" is one. */
const endsInNoun = (text: string) => /^(?:n|vn|an|l)/.test(wordsOf(text.slice(-2)).at(-1)?.tag ?? '');

type Piece = { text: string; tag: string; at: number; isNamed: boolean };
const textOf = (run: Piece[]) => run.map(({ text }) => text).join('');

function namesIn(sections: Section[], whole: string) {
  const named = [...whole.matchAll(NAMING)].map(([, ...names]) => names.find(Boolean) ?? '');
  const explained = [...whole.matchAll(EXPLAINED)].map(([, subject = '']) => subject);
  const titled = sections.flatMap(({ title }) => nameOf(title).split(/[^\p{L}\d·]+|[的与和及]/u));
  return new Set([
    ...named.filter((name) => !/[的是在和]/.test(name)),
    ...[...explained, ...titled].filter((name) => isName(name, whole)),
  ]);
}

function isName(text: string, whole: string) {
  if (text.length < 2 || text.length > LONGEST) return false;
  const words = wordsOf(text);
  const [first, last] = [words[0], words[words.length - 1]];
  if (!first || !last || words.some(({ tag, word }) => FUNCTION.test(tag) && !TAIL.test(word))) return false;
  if (words.length === 1) return NOUN.test(last.tag) && rarityOf(text) >= RARE;
  // "分泌蛋白" is a name for all its verb, "开通大运河" is none: the text doesn't keep saying it.
  const isVerb = /^[vm]$/.test(first.tag);
  const isKept = whole.split(text).length - 1 >= (isVerb ? 3 : 2);
  return isKept && (NOUN.test(last.tag) || last.tag === 'v' || TAIL.test(last.word));
}

/** Names in quotes are of a kind, and so are the titles of works. */
const QUOTED: Record<string, string> = { '“': 'n“', '《': 'n《' };

/** The words of a sentence, with the names in it as one each. */
function piecesOf(words: Word[], names: Set<string>): Piece[] {
  const text = words.map(({ word }) => word).join('');
  const pieces: Piece[] = [];
  let at = 0;
  let end = 0;
  for (const { word, tag } of words) {
    end += word.length;
    while (at < end) {
      const name = nameAt(text, at, names);
      let stop = at + (name?.length ?? 1);
      while (!name && stop < end && !nameAt(text, stop, names)) stop++;
      const part = text.slice(at, stop);
      // What is left of a word that a name cut in two says nothing.
      const kind = QUOTED[text[at - 1] ?? ''] ?? (part === word ? tag : name ? 'n' : 'p');
      pieces.push({ text: part, tag: kind, at, isNamed: !!name });
      at = stop;
    }
  }
  return pieces;
}

function nameAt(text: string, at: number, names: Set<string>) {
  for (let length = Math.min(LONGEST, text.length - at); length >= 2; length--) {
    const part = text.slice(at, at + length);
    if (names.has(part)) return part;
  }
}

/** Nouns that follow one another: only the whole of them can be taken out of a sentence. */
function nounRuns(pieces: Piece[]) {
  const runs: Piece[][] = [];
  let isOpen = false;
  for (const piece of pieces) {
    const { text, tag, isNamed } = piece;
    const isNoun: boolean =
      isNamed ||
      (isOpen && TAIL.test(text)) ||
      (NOUN.test(tag) && /\p{L}/u.test(text) && !PLACING.test(text));
    if (isNoun && isOpen) runs.at(-1)?.push(piece);
    else if (isNoun) runs.push([piece]);
    isOpen = isNoun;
  }
  return runs;
}
