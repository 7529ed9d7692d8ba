import type { Skill } from '../turn';

/** What is said around the questions, and needs no search. */
const TALK: [said: RegExp, answer: string][] = [
  [
    /^(你好|您好|hi|hello|在吗|嗨|早上好|晚上好)[\s。！!？?~]*$/i,
    '你好！想弄懂哪个知识点、要排计划，还是找资料？直接告诉我。',
  ],
  [/^(谢谢|多谢|感谢|thanks?|thank you)(你|您|啦|了)?[\s。！!~]*$/i, '不客气，随时再来问我。'],
  [/^(好的?|嗯+|行|ok|知道了|明白了?|懂了|收到|可以)[吧啊呀啦]?[\s。！!~]*$/i, '好，想接着问就直接说。'],
  [/^再见|^拜拜|^晚安/, '再见，学习顺利！'],
  [
    /^你(是谁|是不是|叫什么|能干|能做|会做|会干|会什么|能帮|可以做|可以帮|有什么用|有什么功能)/,
    '我能帮你做这些：\n\n- **弄懂知识点**：从你的资料、闪卡和题目解析里找答案，并注明出处\n- **找资料**：说出科目或考试，我来找公开的课程、题库和闪卡\n- **排计划**：说出想学什么、多久、每天几分钟，确认后写进日历',
  ],
  [
    /^(帮我)?答疑[。！]?$|(看看|看下|讲讲|分析).{0,4}(错在|哪里?错|哪错|这道?题)|(有|这)道题.{0,6}(不会|不懂)/,
    '好的。把题目原文、你的答案和正确答案发给我，再说说哪一步不明白。在题库里练习时，点题目下方的 AI 讲解更快。',
  ],
];
const LONGEST = 40;

export const talking: Skill = {
  fits: ({ message, files }) =>
    !files.length && message.length <= LONGEST && TALK.some(([said]) => said.test(message.trim())),
  reply: ({ message }) =>
    TALK.filter(([said]) => said.test(message.trim()))
      .slice(0, 1)
      .map(([, say]) => ({ say })),
};
