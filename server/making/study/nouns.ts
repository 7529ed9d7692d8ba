import { longestName, namesIn } from './names';
import { isPerson, PERSON, peopleIn } from './people';
import type { Section } from './section';
import type { Statement } from './statements';
import type { Word } from './word';
import { isKnown, leastRarity, NOUN, rarityOf, TAIL, wordsOf } from './words';

/** What a sentence names, in words that can only be taken out of it together. */
export type Noun = {
  text: string;
  at: number;
  tag: string;
  /** How much the text turns on it. */
  weight: number;
  /** How many times the text names it, and in which part of its sentences. */
  times: number;
  share: number;
  /** Rare enough to be asked for; what is only rare for how often it comes has to be explained as well. */
  isTerm: boolean;
  isTopic: boolean;
  /** Several words that the text puts together but once. */
  isPhrase: boolean;
};
type Piece = { text: string; tag: string; at: number; isNamed: boolean };

/** Names in quotes are of a kind, and so are the titles of works. */
const QUOTED: Record<string, string> = { '“': 'n“', '《': 'n《' };
/** In fewer sentences than this, what comes again is not yet said all the time. */
const SOME = 20;
/** Words as common as this are no answer to anything. */
const COMMON = 5.8;
/** They say who, where or when, and name nothing, whatever the dictionary says. */
const PLACING =
  /^(?:[^国]+家|[春夏秋冬][季天]|.*[内外下里]|[上中时后前间当指]|[已未]满|[有无依可被所两各每某几].|部分|多数|早期|先后|[次翌同当]年|当时|以前|以后|后来|之.+|.+[时后])$/;

/** Finds the nouns of each sentence of a text, and the places between its words. */
export function nounsIn(sections: Section[], statements: Statement[]) {
  const whole = sections.map(({ title, text }) => `${title}\n${text}`).join('\n');
  const people = peopleIn(whole);
  const defined = statements.flatMap(({ definition }) => definition?.name ?? []);
  const names = new Set([...namesIn(sections, whole), ...people, ...defined]);
  const cut = statements.map(({ words }) => {
    const pieces = piecesOf(words, names, people);
    return { pieces, runs: runsOf(pieces) };
  });

  const counts = new Map<string, number>();
  const add = (text: string) => counts.set(text, (counts.get(text) ?? 0) + 1);
  for (const run of cut.flatMap(({ runs }) => runs)) {
    if (run.length > 1) add(textOf(run));
    for (const { text } of run) add(text);
  }

  function nounOf(run: Piece[]): Noun | undefined {
    const [first, last, before] = [run[0], run[run.length - 1], run[run.length - 2]];
    if (!first || !last) return;
    // "高僧玄奘"
    if (before && isPerson(last) && !isPerson(before)) return nounOf([last]);
    const text = textOf(run);
    const times = counts.get(text) ?? 1;
    const isPhrase = run.length > 1 && times === 1;
    const isWhole = run.length === 1 ? last.isNamed || isSure(last, times) : !run.some(isUnknown);
    // "清晰可见" is no thing, and "法定代理人代理" is two.
    const isThing =
      (text.length < 4 || first.isNamed || endsInNoun(text)) && !before?.text.includes(last.text);
    // "事前", "夏季" say when.
    if (last.tag === 't' && !/[朝代纪]$/.test(text)) return;
    // "与酸反应"
    if (isPhrase && first.text.length === 1) return;
    if (!isWhole || !isThing || text.length < 2 || text.length > longestName(text)) return;
    const rarity = Math.max(...run.map((piece) => (piece.isNamed ? 9 : rarityOf(piece.text))));
    if (rarity < COMMON) return;
    const often = Math.log2(times);
    return {
      text,
      at: first.at,
      tag: last.tag === 'nr' && !isPerson(last) ? 'n' : last.tag,
      weight: rarity + 2 * often + (first.isNamed && run.length === 1 ? 3 : 0),
      times,
      share: times / Math.max(statements.length, SOME),
      isTerm: rarity >= leastRarity(text, last.tag) && !isPhrase,
      isTopic: rarity + often / 2 >= leastRarity(text, last.tag) && !isPhrase,
      isPhrase,
    };
  }
  /** "责任法" after "侵权", where the text speaks of 侵权责任 */
  function isCut([first]: Piece[], pieces: Piece[]) {
    const before = pieces[pieces.indexOf(first as Piece) - 1];
    const [one, other] = [before?.text ?? '', first?.text ?? ''];
    return (
      one.length > 1 && Array.from(other).some((_, end) => end > 0 && names.has(one + other.slice(0, end)))
    );
  }
  return cut.map(({ pieces, runs }) => ({
    nouns: runs.flatMap((run) => (isPart(run, pieces) || isCut(run, pieces) ? [] : (nounOf(run) ?? []))),
    joints: new Set(pieces.flatMap(({ at, text }) => [at, at + text.length])),
  }));
}

/** Of a longer name: "纬度" in "高低纬度", "长波" in "长波辐射的形式". */
function isPart(run: Piece[], pieces: Piece[]) {
  const place = pieces.indexOf(run[0] as Piece);
  const [before, after, next] = [
    pieces[place - 1],
    pieces[place + run.length],
    pieces[place + run.length + 1],
  ];
  // "长时" is in no dictionary, and begins a name all the same.
  if (before?.tag === 'x' && /\p{Script=Han}$/u.test(before.text)) return true;
  // "意大利科学家"
  if (run.at(-1)?.tag === 'ns' && /^.{0,3}[家人]$/.test(after?.text ?? '')) return true;
  const goesOnFrom = /^(?:[上下高低大小近远新旧不未没无型元地间匀临]|主要|一般|完全)$/.test(
    before?.text ?? '',
  );
  const goesOnAs = /^v/.test(after?.tag ?? '') && /^(?:的|最|较|更)/.test(next?.text ?? '');
  // "电解饱和食盐水" tells what is done.
  const isDone = after?.tag === 'a' && /^n/.test(next?.tag ?? '');
  return goesOnFrom || goesOnAs || isDone || /^(?:[之间类]|期间)$/.test(after?.text ?? '');
}

/** Whoever is rarer is often no person: "金军攻破开封" holds a Mr "金军攻". */
const RARE_PERSON = 12;
/** Verbs that the dictionary also takes for nouns, and words that it doesn't know, are cut wrongly too often. */
const isSure = (piece: Piece, times: number) =>
  piece.tag !== 'vn' &&
  ((isKnown(piece.text) && !/^(?:x|nr|nz)$/.test(piece.tag)) ||
    piece.tag === PERSON ||
    (isPerson(piece) && isKnown(piece.text, RARE_PERSON)) ||
    times > 2 ||
    /^\w/.test(piece.text));
const isUnknown = ({ text, isNamed }: Piece) => !isNamed && !isKnown(text) && /\p{Script=Han}/u.test(text);
const endsInNoun = (text: string) => /^(?:n|vn|an|l)/.test(wordsOf(text.slice(-2)).at(-1)?.tag ?? '');
const textOf = (run: Piece[]) => run.map(({ text }) => text).join('');

/** The words of a sentence, with each name in it as one. */
function piecesOf(words: Word[], names: Set<string>, people: Set<string>): Piece[] {
  const text = words.map(({ word }) => word).join('');
  const within = placesWithin(words);
  const nameAt = (start: number) => {
    for (let length = Math.min(longestName(text.slice(start)), text.length - start); length >= 2; length--) {
      const part = text.slice(start, start + length);
      if (names.has(part) && !within.has(start) && !within.has(start + length)) return part;
    }
  };
  const pieces: Piece[] = [];
  let at = 0;
  let end = 0;
  for (const { word, tag } of words) {
    end += word.length;
    while (at < end) {
      const name = nameAt(at);
      let stop = at + (name?.length ?? 1);
      while (!name && stop < end && !nameAt(stop)) stop++;
      const part = text.slice(at, stop);
      // What is left of a word that a name cut in two says nothing.
      const usual = part === word ? tag : name ? 'n' : 'p';
      const kind = people.has(part) ? PERSON : (QUOTED[text[at - 1] ?? ''] ?? usual);
      pieces.push({ text: part, tag: kind, at, isNamed: !!name });
      at = stop;
    }
  }
  return pieces;
}

/** The places within words that the dictionary knows: "糖尿病" is no name in "糖尿病足". */
function placesWithin(words: Word[]) {
  const places = new Set<number>();
  let end = 0;
  for (const { word, tag } of words) {
    const start = end;
    end += word.length;
    if (tag !== 'x') for (let place = start + 1; place < end; place++) places.add(place);
  }
  return places;
}

/** Nouns that follow one another without anything between them. */
function runsOf(pieces: Piece[]) {
  const runs: Piece[][] = [];
  let isOpen = false;
  for (const piece of pieces) {
    const { text, tag, isNamed } = piece;
    const isWord = NOUN.test(tag) && /\p{L}/u.test(text) && !PLACING.test(text);
    const isNoun: boolean =
      isNamed || (isOpen && TAIL.test(text)) || (isWord && (isOpen || tag !== 'x' || text.length > 1));
    if (isNoun && isOpen) runs.at(-1)?.push(piece);
    else if (isNoun) runs.push([piece]);
    isOpen = isNoun;
  }
  return runs;
}
