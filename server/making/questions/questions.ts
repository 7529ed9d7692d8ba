import { questionTypeLabel } from '@/lib/practice/questions';
import { shuffled } from '@/lib/shuffled';
import type { QuestionDraft } from '../../banks/records';
import { refuse } from '../../refusal';
import { tellsOf } from '../answers/known';
import { paperIn, refuseUnanswered } from '../paper/paper';
import { headingsOver } from '../study/lines';
import { whyNothing } from '../study/study';
import { QUESTION_MAKERS, trueOrFalse } from './question-makers';
import { notIn, refuseRepeating, turnsIn } from './turns';
import { type Asked, askedIn } from './wording';

export type QuestionWish = {
  count: number;
  /** Without one the questions are of mixed types, and the last is answered in words. */
  question_type?: string;
  difficulty?: string;
  topic?: string;
  /** Earlier questions, with what they were made from: none is asked again. */
  asked?: string[];
  /** The text tells of other things as well. */
  onlyOnTopic?: boolean;
};

export const MIX = ['single_choice', 'true_false', 'single_choice', 'multiple_choice'];
/** Where the text gives none of the type whose turn it is. */
const INSTEAD = ['single_choice', 'multiple_choice', 'fill_blank', 'open_ended'];

/** "线粒体" and "叶绿体" below "细胞器", in a table that tells of each what it does. */
function rowsBelow(topic: string, text: string) {
  const rows = text.split('\n').map((line) =>
    line
      .replace(/^\s*\|/, '')
      .split(/[|\t]/)
      .map((cell) => cell.trim()),
  );
  const head = rows.findIndex(([name, ...others]) => !!topic && name === topic && others.length > 0);
  const end = rows.findIndex(({ length }, at) => at > head && length < 2);
  return head < 0 ? [] : rows.slice(head + 1, end < 0 ? undefined : end).flatMap(([name]) => name || []);
}

/** What a heading names beside a topic: "语文 + 化学 笔记" stands over both, and what is below "化学" is no 语文. */
function besideIn(heading: string, topic: string) {
  const [before = '', after = ''] = heading.split(topic, 2);
  const found = [/(\p{L}+)\s*[+＋、和与及&]\s*$/u.exec(before), /^\s*[+＋、和与及&]\s*(\p{L}+)/u.exec(after)];
  return found.flatMap((one) => one?.[1] ?? []);
}

/** Questions that the text alone answers for sure; fewer than wished for where it doesn't tell more. */
export function makeQuestions(text: string, wish: QuestionWish) {
  const { question_type = '', topic = '' } = wish;
  if (question_type && !Object.hasOwn(QUESTION_MAKERS, question_type))
    refuse(400, `${questionTypeLabel(question_type)}要另外编写情境，从资料的文字里出不了，换一种题型试试`);
  const paper = topic ? undefined : paperIn(text);
  if (paper?.unanswered.length) refuseUnanswered(paper);
  const pairs = askedIn([text]);
  const names = rowsBelow(topic, text);
  const over = ({ line }: Asked) => headingsOver(line).map((one) => one.text);
  const others = topic ? [...new Set(pairs.flatMap(over))].flatMap((one) => besideIn(one, topic)) : [];
  const ownOver = (one: Asked) => over(one).filter((heading) => !besideIn(heading, topic).length);
  const isOn = (one: Asked) =>
    names.includes(one.thing) || tellsOf(topic, [...ownOver(one), one.front, one.text].join('\n'));
  const isOfOther = (one: Asked) =>
    others.length > 0 && ownOver(one).some((heading) => others.some((other) => heading.includes(other)));
  const fitting = pairs.filter((one) => (wish.onlyOnTopic ? isOn(one) : !isOfOther(one)));
  const made = questionsOn(fitting, wish);
  if (made.length) return made;
  if (questionsOn(fitting, { ...wish, count: 1, asked: [] }).length) refuseRepeating();
  if (topic) refuse(400, `关于「${topic}」，资料里没有能出有把握题目的内容`);
  if (question_type && questionsOn(pairs, { count: 1 }).length)
    refuse(400, `从这份资料里出不了有把握的${questionTypeLabel(question_type)}，换一种题型试试`);
  return refuse(400, whyNothing('出题'));
}

function questionsOn(pairs: Asked[], wish: QuestionWish) {
  const { count, question_type, difficulty = 'medium', topic, asked = [] } = wish;
  // Whoever is told the sentence that answers one question knows what else it says.
  const told = new Set<string>();
  const isNew = ({ text }: Asked) => !text.endsWith('。') || (!told.has(text) && !!told.add(text));
  const next = turnsIn(pairs.filter(notIn(asked)).filter(isNew));
  const drafts: QuestionDraft[] = [];
  const spent = new Set<string>();
  function add(types: string[]) {
    for (const type of types.filter((one) => !spent.has(one))) {
      const made = next(type === 'true_false' ? trueOrFalse(isRightNext(drafts)) : QUESTION_MAKERS[type]);
      if (made) return drafts.push({ ...made, question_type: type, difficulty, tags: topic ? [topic] : [] });
      spent.add(type);
    }
  }
  const typesAt = (place: number) => [MIX[place % MIX.length] ?? '', ...INSTEAD];
  if (question_type || count < 2) {
    while (drafts.length < count && add(question_type ? [question_type] : typesAt(0)));
    return drafts;
  }
  // The last is chosen first: what suits it best is not asked about before.
  add(['open_ended']);
  while (drafts.length < count && add(typesAt(drafts.length - 1)));
  const [last, ...others] = drafts;
  return last ? [...shuffled(others), last] : [];
}

/** As many statements are right as are wrong, so that none can be guessed. */
function isRightNext(drafts: QuestionDraft[]) {
  const answers = drafts.flatMap(({ question_type, answer }) =>
    question_type === 'true_false' ? answer : [],
  );
  const more = answers.filter((answer) => answer === 'B').length - answers.length / 2;
  return more === 0 ? Math.random() < 0.5 : more > 0;
}
