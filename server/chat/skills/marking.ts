import { saysAnswer } from '@/lib/practice/questions';
import { type Files, pathOf } from '../../files';
import { judgementOf } from '../../making/paper/answers';
import { NUMBER, numberIn } from '../calendar/times';
import { CLEAR, read } from '../learnt/read';
import { ASKS, type Skill, type Turn } from '../turn';
import { ANSWERS, numberedIn } from './quizzing';

const CHOICE = '(?:[a-h]+|正确|错误|[对错√×])';
/** "1.", "第二题", and the "3" of "3C" and "3张之洞", but not that of "3点" */
const BEGINS = `(?= ?${CHOICE}(?![a-z\\p{Script=Han}]))|(?<=\\d)(?=\\p{Script=Han})(?![点个月年日号天次周小分岁])`;
const MARK = new RegExp(
  `(?<=^|[\\s，,、；;。a-h对错√×])第?${NUMBER}(?: ?题|[.、．:：)）](?!\\d{1,3}(?!\\d))|${BEGINS}|\\s)`,
  'giu',
);
/** "我选B", "是1840年" */
const LEAD = /^[\s:：，,]*(?:我?选|答案?是?|是)?\s*/;
/** "B 错 B", "BCB" and "B对", one for each question */
const IN_TURN = new RegExp(`^${CHOICE}(?:[\\s，,、；;]+${CHOICE})*$`, 'i');
const TOGETHER = /^[a-h对错√×]+$/i;
const ASKS_FOR_ALL = /^(?:对一?下?|看看?|公布|给我|告诉我)?答案(?:呢|是什么|是啥|发我)?[？?。！]*$/;
const GIVES_UP = /^(?:我?(?:真的?)?(?:不(?:会|知道|清楚|记得|懂)|忘了|没背)|想不起来|略过?|跳过)/;
const GAP = /[_＿]{2,}/;
const WANTS_MORE = /^(?:再|换|下一|讲|说|解释|介绍)|提示/;

/** The reply that asked questions last, whose file holds their answers. */
const quizIn = ({ talk }: Turn) =>
  talk.findLast(({ role, files }) => role === 'assistant' && files.length && fileIn({ files }));
const fileIn = ({ files }: Pick<Turn, 'files'>) =>
  files.find(({ filename }) => filename.endsWith(`${ANSWERS}.md`));

type Given = { number: number; said: string };
/** What was answered to each question, by its number. */
function givenIn({ message, talk }: Turn, quiz: Turn['talk'][number]): Given[] {
  const asked = numberedIn(quiz.content);
  const whole = message.trim();
  const isEach = whole.length === asked.size || (whole.length < asked.size && /\p{L}[对错√×]/u.test(whole));
  const areTogether = TOGETHER.test(whole) && isEach;
  const inTurn = areTogether ? [...whole] : IN_TURN.test(whole) ? whole.split(/[\s，,、；;]+/) : [];
  if (inTurn.length > 1 || (inTurn.length && asked.size === 1))
    return inTurn.map((said, place) => ({ number: place + 1, said }));
  const marks = [...whole.matchAll(MARK)].filter(
    ({ 1: number = '' }, place, all) =>
      asked.has(numberIn(number)) && numberIn(number) > numberIn(all[place - 1]?.[1] ?? '零'),
  );
  const given = marks.map(({ 0: mark, 1: number = '', index }, place) => ({
    number: numberIn(number),
    said: whole
      .slice(index + mark.length, marks[place + 1]?.index)
      .replace(LEAD, '')
      .replace(/[\s，,、；;。]+$/, ''),
  }));
  const areChosen = given.length > 0 && given.every(({ said }) => IN_TURN.test(said));
  // "1. 什么是动能" asks anew, and "第1题为什么选B" of that question.
  const isOfThem = marks[0]?.index === 0 && (marks[0][0].includes('题') || !ASKS.test(whole));
  if (areChosen || isOfThem) return given.filter(({ said }) => said);
  const { wish, ahead } = read(whole);
  const saysOther = (wish !== 'question' && ahead > CLEAR) || ASKS.test(whole) || WANTS_MORE.test(whole);
  const isToOne = asked.size === 1 && talk.at(-1) === quiz && !saysOther;
  return isToOne ? [{ number: 1, said: whole }] : [];
}

/** Whether an answer is right, where that is sure: of what is told in other words, only its learner knows. */
function isRight(said: string, answer: string, question: string) {
  if (GIVES_UP.test(said)) return false;
  const options = Array.from(answer.matchAll(/(?:^|；)([A-H]) ([^；]*)/g), ([, letter = '', text = '']) => ({
    letter,
    text,
  }));
  const right = options.map(({ text }) => text).join('、');
  const judged = judgementOf(said);
  if (right && judged) return judged === judgementOf(right);
  if (right && /^[a-h]+$/i.test(said))
    return [...said.toUpperCase()].sort().join('') === options.map(({ letter }) => letter).join('');
  const says = saysAnswer({ question_type: 'fill_blank', question, answer: right || answer }, said);
  return says || (GAP.test(question) ? says : undefined);
}

/** What was said to the questions that were just asked is held against their answers: "1B 2错 3张之洞". */
export const marking = ({ files }: { files: Files }): Skill => ({
  fits(turn) {
    const quiz = quizIn(turn);
    return !!quiz && (givenIn(turn, quiz).length > 0 || ASKS_FOR_ALL.test(turn.message.trim()));
  },
  reply(turn) {
    const quiz = quizIn(turn);
    const path = pathOf((quiz && fileIn(quiz)?.cos_url) ?? '');
    const text = path && files.has(path) ? files.read(path).toString() : '';
    const [answers, questions] = [text, quiz?.content ?? ''].map(numberedIn);
    const marked = (quiz ? givenIn(turn, quiz) : []).flatMap(({ number, said }) => {
      const { first: answer, rest: why } = answers?.get(number) ?? {};
      const question = questions?.get(number)?.first ?? '';
      return answer ? { number, answer, why, verdict: isRight(said, answer, question) } : [];
    });
    if (!marked.length) return [{ say: text }];
    const judged = marked.filter(({ verdict }) => verdict !== undefined);
    const each = marked.map(({ number, verdict, answer, why }) =>
      verdict
        ? `**${number}.** 对了`
        : [`**${number}.** ${verdict === false ? '不对，答案是 ' : '参考答案：'}${answer}`, why]
            .filter(Boolean)
            .join('\n\n'),
    );
    const say = [
      judged.length > 0 && `${judged.length} 题对了 ${judged.filter(({ verdict }) => verdict).length} 题。`,
      ...each,
      judged.length < marked.length && '给了参考答案的，意思一样就算对，由你自己判断。',
    ];
    return [{ say: say.filter(Boolean).join('\n\n') }];
  },
});
