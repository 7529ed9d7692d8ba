/** "遗忘有什么规律？", "简述…", "置信区间怎么算", "移置呢" */
export const ASKS =
  /^[^：。]{2,}?[?？]|^(?:问|Q)\d*\s*[：:.]|^(?:简述|试述|论述|什么是|为什么|如何|怎样)(?!.*(?:\t|\s{2}))|^[^。：，]*(?:什么|啥|怎么\p{Script=Han}{0,3}|怎样\p{Script=Han}{0,2}|哪\p{Script=Han}{0,2}|几(?!何)\p{Script=Han}|是谁|多少|(?<!\p{Script=Han}{6})呢|来着)$/u;
/** "问：遗忘有什么规律" */
export const ASKED = /^(?:问|Q)\d*\s*[：:.]\s*/i;
/** "最硬的矿物是什么？（金刚石）" */
export const ANSWERED =
  /^[^：。；?？]*(?:什么|啥|怎么?|哪|几|多少|谁|[为如]何)[^：。；?？]*[?？][^?？]*\p{L}[^?？]*$/u;
/** "答：先快后慢" */
export const ANSWER = /^(?:答案?|A|正解|正确答案)\d*\s*[：:.]\s*/;

/** "天坛多高？38米", "写出它的内容：…" */
export const withAnswer = (question: string, answer: string) =>
  question.replace(/(?<![？?：:])$/, '：').replace(/\?$/, '? ') + answer;
