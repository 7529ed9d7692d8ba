import { refuse } from './refusal';

/** A round over the largest deck tells three things of each card. */
const MOST_PARTS = 50_000;
const DEEPEST = 30;

/**
 * What a call sends as JSON. A few megabytes can hold millions of things, or lie so deep that writing them down again
 * fails: the text is looked through before anything is made of it.
 */
export function parsedJson(text: string): unknown {
  let [depth, parts, isText] = [0, 0, false];
  for (let at = 0; at < text.length; at++) {
    const sign = text[at];
    if (sign === '"') isText = !isText;
    else if (isText) at += Number(sign === '\\');
    else if (sign === ',') parts++;
    else if (sign === '[' || sign === '{') depth++;
    else if (sign === ']' || sign === '}') depth--;
    if (depth > DEEPEST || parts > MOST_PARTS) refuse(400, '内容太多，无法处理');
  }
  return JSON.parse(text);
}
