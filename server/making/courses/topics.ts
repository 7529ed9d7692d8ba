import { isFence } from '@/lib/markdown';
import { isAside } from '../study/asides';
import { partedIn } from '../study/borders';
import { OF_NOTES, plainLines } from '../study/lines';
import { isMarked } from '../study/marks';
import { documentOf } from '../study/parts';
import { lengthOf, sentencesOf } from '../study/sentences';
import { openingOf, wordsIn } from './lesson-cuts';
import { type Named, nameOf, SCRAP } from './names';
import { inGroups } from './neighbours';

/** Lines between two gaps, from one place to another. */
type Topic = Named & { from: number; to: number };

/** Less is one topic, whatever gaps it has. */
const LEAST = 300;
/** More would be too many side by side on a map. */
const MOST = 12;
const LONGEST_NAME = 14;

const ASIDE = /（[^（）]*）|(?<=\p{Script=Han})\([^()]*\)/gu;
/** "look forward to" beside "期待", "Lektion 4 Wohnen" alone */
const PHRASE = /^\p{Script=Latin}[\p{Script=Latin}\d' -]*(?=\s+\p{Script=Han}|$)/u;
/** "分散系" of "分散系：溶液<1nm 胶体1~100nm", "标况" of "标况(0℃ 101kPa) Vm=22.4L/mol" */
function nameIn(line: string): string {
  const [clause = ''] = line.replace(ASIDE, '').split(/[，。；！？?!]|是/);
  const [phrase] = PHRASE.exec(clause) ?? [];
  const { by, name = '' } = partedIn(clause) ?? {};
  // "圆周角" is more than "圆".
  if (phrase || !name || (by === 'words' && name.length < 2)) return (phrase ?? clause).trim();
  return nameIn(name);
}
const isName = (name: string) =>
  /\p{Script=Han}|\p{L}{2}|\p{L}\d/u.test(name) && lengthOf(name) <= LONGEST_NAME;

/** What the first of some lines speaks of that can be named in short, or else their first words. */
export function topicOf(lines: string[]) {
  const said = wordsIn(lines).filter((line) => line && !isAside(line));
  return said.slice(0, 3).map(nameIn).find(isName) ?? openingOf(said);
}

function topicsIn(lines: string[], begin: number): Topic[] {
  const topics: Topic[] = [];
  let [from, isCode] = [begin, false];
  for (let at = begin; at <= lines.length; at++) {
    const line = lines[at] ?? '';
    if (isFence(line)) isCode = !isCode;
    if (at < lines.length && (isCode || line.trim())) continue;
    const own = lines.slice(from, at);
    const size = lengthOf(own.join('\n'));
    if (own.length) topics.push({ title: topicOf(own), level: 1, size, whole: size, from, to: at });
    from = at + 1;
  }
  return topics;
}

/**
 * Notes whose topics have no headings but stand apart, with a heading over each: "## 分散系" over "分散系：溶液<1nm…". Where
 * they are many, neighbours share one.
 */
export function withTopics(pages: string[]) {
  if (pages.length > 1 || lengthOf(pages.join('')) < LEAST || /^#{1,6} /m.test(pages.join(''))) return pages;
  const { text, title, headings } = documentOf(pages);
  const lines = text.split('\n');
  const isAlone = ({ at }: { at: number }) => !lines[at + 1]?.trim();
  if ([...headings].some((one) => one.hasMark || isAlone(one))) return pages;
  // "光合作用 场所叶绿体" right above other lines heads no more than these.
  const isTitled =
    !!title &&
    (isAlone(title) || nameIn(title.text) === title.text || OF_NOTES.test(title.text.replace(/\s/g, '')));
  const topics = topicsIn(plainLines(text), isTitled ? title.at + 1 : 0);
  const named = new Map([...headings].flatMap(({ at, text }) => (isAside(text) ? [] : [[at, text]])));
  // Where each line stands alone, a gap parts nothing, and what is counted are questions or a list.
  const unnamed = topics.filter(({ from, to }) => {
    const first = lines[from] ?? '';
    return !named.has(from) && !isMarked(first) && (to - from > 1 || sentencesOf(first).length > 1);
  });
  if (topics.length < (isTitled ? 3 : 2) || 2 * unnamed.length <= topics.length) return pages;
  const room = topics.length > MOST ? lengthOf(text) / MOST : 0;
  const groups = inGroups(
    topics.map((one) => ({ ...one, title: named.get(one.from) ?? one.title })),
    Math.max(SCRAP, room),
    room,
  );
  const over = new Map(groups.map((group) => [group[0]?.from, nameOf(group, SCRAP)]));
  const headed = lines.flatMap((line, at) => {
    const name = over.get(at);
    return name ? ['', `## ${name}`, ...(line.trim() === name ? [] : [line])] : line;
  });
  return [headed.join('\n')];
}
