import { paperIn } from '../paper/paper';
import { ASKS } from '../study/asks';

const BLANK = /[（(][\s　]*[）)]|[＿_]{2}/;
const KEY = /答案|\banswers?\b/i;

/** The questions that a text asks itself. Notes look like a paper, too, with what they tell below each heading, but ask nothing. */
export function askedIn(text: string) {
  const paper = paperIn(text);
  const asks = [...paper.questions, ...paper.open].some(
    ({ question, options }) => options.length || BLANK.test(question) || ASKS.test(question),
  );
  return asks || KEY.test(text)
    ? paper
    : { ...paper, isPaper: false, questions: [], open: [], unanswered: 0 };
}
