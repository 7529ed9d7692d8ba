import { isName } from './naming';
import { asksForPoints } from './sections';
import { wordsOf } from './words';

/** Whether a text is about what it calls so, and doesn't only head a line with it. */
export type IsTerm = (name: string) => boolean;

const LABELLED = /^([^，。：]{1,14})：(.+)/;
export const hasLabel = (line: string) => LABELLED.test(line);

const LEAST_SAID = 8;
/** What stands below the name of a way of speaking is an example of it. */
const WAY_OF_SPEAKING = /(?:句|句式|[前后]置|活用|用法|题型|词性)$/;
const EXAMPLE = /^[“《]|[也矣乎]$|者，|通“|[古今]义/;
const LIST = /^[^，。]*、[^，。]*$/;

/** "影响：…" tells of something else, "军事工业：江南制造总局、福州船政局" what there is, and "宾语前置：…" gives an example. */
export const isSaidOf = (label: string, said: string) =>
  said.length >= LEAST_SAID &&
  !said.includes('：') &&
  isName(label) &&
  !asksForPoints(label) &&
  !WAY_OF_SPEAKING.test(label) &&
  !EXAMPLE.test(said) &&
  !(LIST.test(said) && !/^v/.test(wordsOf(said)[0]?.tag ?? ''));

/** Whether a line with a label can be understood by itself: "《马关条约》：赔款白银2亿两" */
export function tellsOfLabel(line: string, isTerm: IsTerm) {
  const [, label = '', said = ''] = LABELLED.exec(line) ?? [];
  const isKnown = isTerm(label) || label.startsWith('《');
  return isKnown && isSaidOf(label, said) && wordsOf(said).some(({ tag }) => /^[va]$/.test(tag));
}
