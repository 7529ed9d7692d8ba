import { ASPECT, definitionIn } from '../definitions';
import type { Line } from '../lines';
import { sentencesOf } from '../sentences';
import { POINTS_BACK, partOf, type Told, withoutAsides } from '../told';
import { type Stretch, stretchesIn } from './stretches';

type Found = Told & { line: Line };
/** A name of which more may be told, the thing that it is an aspect of, and what was told of it last. */
type Open = { name?: Stretch; line?: Line; scope?: string; last?: Found; end?: number };

/** It only links a name to what is told. */
const LINKS = /^(?:就?是指?|指的?是|指|为|叫做?|称为|即|有|呢)(?=.)/;
const IS = /指|即|称|叫/;

/** Some paste all that they have in one line. */
const LONGEST = 1000;
/** What notes tell in sentences and lists, without a sign between a name and what is told of it. `signed` tell it themselves. */
export function toldInWords(lines: Line[], signed: Set<Line>): Found[] {
  const told: Found[] = [];
  let open: Open = {};
  for (const [line, stretches] of stretchesIn(lines.filter(({ text }) => text.length <= LONGEST))) {
    if (signed.has(line)) open = {};
    else for (const one of stretches) open = next(told, open, one, line);
  }
  return told;
}

function next(told: Found[], open: Open, one: Stretch, line: Line): Open {
  const { role, text, from, to } = one;
  const { name, scope = '', last } = open;
  if (role === 'N') {
    const own = text.replace(POINTS_BACK, '');
    // "陈子昂…，代表作有…", "其表现手法有…", but what "这种方法" means stands elsewhere.
    const isPart = open.line === line && !!name && (own !== text || ASPECT.test(withoutAsides(own)));
    if (own !== text && !isPart) return {};
    const whole = !isPart ? own : own === text ? partOf(scope, own) : `${scope}的${own}`;
    return { name: { ...one, text: whole }, line, scope: isPart ? scope : own };
  }
  if (role !== 'F' || !name || !open.line) return open;
  if (last) {
    const between = open.line === line ? line.text.slice(open.end, from) : '\n';
    last.back += (between.length > 3 ? '；' : between) + text;
    return { ...open, end: to };
  }
  const back = text.replace(LINKS, '');
  const own = open.line.text.slice(name.from, name.to);
  const sentence =
    sentencesOf(open.line.text).find((one) => one.includes(back) && one.includes(own)) ?? open.line.text;
  const found: Found = {
    text: sentence,
    front: name.text,
    back,
    isStated: open.line === line && /^[\p{L}\s]*$/u.test(line.text.slice(name.to, from)),
    isDefinition:
      IS.test(text.slice(0, text.length - back.length)) || definitionIn(sentence)?.name === name.text,
    line: open.line,
    sure: one.sure,
  };
  told.push(found);
  return { ...open, last: found, end: to };
}
