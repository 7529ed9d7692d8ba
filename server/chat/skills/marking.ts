import { type Files, pathOf } from '../../files';
import type { Skill, Turn } from '../turn';
import { ANSWERS, answersIn } from './quizzing';

const CHOICE = '(?:[a-h]+|正确|错误|[对错√×])';
/** "第1题B，第2题错", "1.B 2.错" */
const NUMBERED = new RegExp(
  `(\\d{1,2}) ?题?[\\s.、．：:]*(?:我?选|是)? ?(${CHOICE})(?![a-z\\p{Script=Han}])`,
  'giu',
);
/** "B 错 B", one for each question */
const IN_TURN = new RegExp(`^${CHOICE}(?:[\\s，,、；;]+${CHOICE})+$`, 'i');
const ASKS_FOR_ALL = /^(?:对一?下?|看看?|公布|给我|告诉我)?答案(?:呢|是什么|是啥|发我)?[？?。！]*$/;

/** What was answered to each question, by its number. */
function givenIn(message: string) {
  const said = message.trim();
  const numbered = Array.from(said.matchAll(NUMBERED), ([, number, choice = '']) => ({
    number: Number(number),
    choice,
  }));
  if (numbered.length || !IN_TURN.test(said)) return numbered;
  return said.split(/[\s，,、；;]+/).map((choice, place) => ({ number: place + 1, choice }));
}

/** The file with the answers to the questions that were asked last. */
const answersFor = ({ talk }: Turn) =>
  talk
    .findLast(({ role, files }) => role === 'assistant' && files.length)
    ?.files.find(({ filename }) => filename.endsWith(`${ANSWERS}.md`));

const RIGHT = /^(?:对|√|正确)$/;
const isChoice = (choice: string, answer: string) => {
  if (/^[a-h]/i.test(choice)) {
    const letters = Array.from(answer.matchAll(/(?:^|；)([A-H]) /g), ([, letter]) => letter);
    return [...choice.toUpperCase()].sort().join() === letters.join();
  }
  return answer.endsWith(RIGHT.test(choice) ? '正确' : '错误');
};

/** "1B 2错 3C", said to the questions that were just asked, is held against their answers. */
export const marking = ({ files }: { files: Files }): Skill => ({
  fits: (turn) =>
    !!answersFor(turn) && (givenIn(turn.message).length > 0 || ASKS_FOR_ALL.test(turn.message.trim())),
  reply(turn) {
    const path = pathOf(answersFor(turn)?.cos_url ?? '');
    const text = path && files.has(path) ? files.read(path).toString() : '';
    const answers = answersIn(text);
    const marked = givenIn(turn.message).flatMap(({ number, choice }) => {
      const found = answers.get(number);
      return found ? { ...found, number, isRight: isChoice(choice, found.answer) } : [];
    });
    if (!marked.length) return [{ say: text }];
    const right = marked.filter(({ isRight }) => isRight).length;
    const each = marked.map(({ number, isRight, answer, why }) =>
      isRight
        ? `**${number}.** 对了`
        : [`**${number}.** 不对，答案是 ${answer}`, why].filter(Boolean).join('\n\n'),
    );
    return [{ say: [`${marked.length} 题对了 ${right} 题。`, ...each].join('\n\n') }];
  },
});
