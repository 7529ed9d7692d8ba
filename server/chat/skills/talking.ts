import { abilitiesWith } from '../abilities';
import type { Wish } from '../learnt/read';
import type { Skill, Turn } from '../turn';
import { wishOf } from '../wishes';

/** What is said around the questions, and needs no search. */
const ANSWERS: Partial<Record<Wish, string>> = {
  greet: '你好！想弄懂哪个知识点、要排计划，还是找资料？直接告诉我。',
  thanks: '不客气，随时再来问我。',
  bye: '再见，学习顺利！',
  okay: '好，想接着问就直接说。',
  tells: '知道了。要我记进日历、排计划或者找资料，直接说就行。',
  rejects: '抱歉，没有答到点子上。换个说法告诉我想要什么，我能做这些：',
  glad: '恭喜你！太棒了，这是你一点点学出来的。接下来想学什么，直接告诉我。',
  down: '先歇一会儿也没关系。缓过来以后，问我“今天该学什么”，从里面挑最小的一件做。',
  abilities: '我是翎学的 AI 助手，能帮你做这些：',
  explain:
    '好的。把题目原文、你的答案和正确答案发给我，再说说哪一步不明白。在题库里练习时，点题目下方的 AI 讲解更快。',
};
/** What is longer was pasted, and so was what comes after "这道题：". */
const LONGEST = 40;
const HOLDS_MORE = /[:：]\s*\S/;

const answerTo = (turn: Turn) => ANSWERS[wishOf(turn) ?? 'question'];
/** What ends in a colon is followed by what this assistant does. */
const whole = (said: string, { may }: Turn) =>
  said.endsWith('：') ? `${said}\n\n${abilitiesWith(may)}` : said;

export const talking: Skill = {
  isTalk: true,
  fits: (turn) => {
    const { files, message } = turn;
    return !files.length && message.length <= LONGEST && !HOLDS_MORE.test(message) && !!answerTo(turn);
  },
  reply: (turn) => [{ say: whole(answerTo(turn) ?? '', turn) }],
};

const notInNotes = (asked: string) =>
  `你的资料里没有找到能回答“${asked}”的内容。\n\n- 把讲义或笔记放进资料库，我就能照着它回答\n- 也可以把题目原文或一段文字直接发给我`;
/** Where neither the learner's material nor the help centre has an answer: what can be done about such a wish. */
const WITHOUT_ANSWER: Partial<Record<Wish, (asked: string) => string>> = {
  // Neither what is known of the great exams nor the learner's own notes tell it.
  examDate: (asked) => `没有查到“${asked}”的日期，请留意官方公告。知道了就告诉我，我记进日历。`,
  planned: (asked) =>
    `没有查到“${asked}”：日历里没有这一项，你的资料里也没有讲到。想记下来，就告诉我是什么时候。`,
  other: () => '这个我帮不上忙。学习上的事可以找我：',
  advice: (asked) =>
    `你的资料里没有讲到“${asked}”。我能做的是：\n\n- 排一份计划：告诉我考什么、还有多久、每天能学几分钟\n- 列出该复习的：问我“今天该复习什么”`,
  question: notInNotes,
  explain: notInNotes,
};
const unknown = (asked: string) => `没有找到能回答“${asked}”的内容，也可能是我没听懂。我能做这些：`;
export const withoutAnswer = (turn: Turn, asked: string) =>
  whole((WITHOUT_ANSWER[wishOf(turn) ?? 'tells'] ?? unknown)(asked), turn);
