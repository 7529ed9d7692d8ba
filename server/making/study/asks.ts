/** "遗忘有什么规律？", "简述…", "置信区间怎么算", "移置呢" */
export const ASKS =
  /^[^：。]{2,}?[?？]|^(?:问|Q)\d*\s*[：:.]|^(?:简述|试述|论述|什么是|为什么|如何|怎样)(?!.*(?:\t|\s{2}))|^[^。：，]*(?:什么|啥|怎么\p{Script=Han}{0,3}|怎样\p{Script=Han}{0,2}|哪\p{Script=Han}{0,2}|几(?!何)\p{Script=Han}|是谁|多少|(?<!\p{Script=Han}{6})呢|来着)$/u;
/** "问：遗忘有什么规律" */
export const ASKED = /^(?:问|Q)\d*\s*[：:.]\s*/i;
/** "最硬的矿物是什么？（金刚石）", "Where is the bank? 银行在哪里？" */
export const ANSWERED =
  /^\P{Script=Han}+\?\s*\p{Script=Han}.*|^[^：。；?？]*(?:什么|啥|怎么?|哪|几|多少|谁|[为如]何)[^：。；?？]*[?？][^?？]*[\p{L}\p{N}][^?？]*$/u;
/** "答：先快后慢" */
export const ANSWER = /^(?:答案?|A|正解|正确答案)\d*\s*[：:.]\s*/;

/** "天坛多高？38米", "写出它的内容：…" */
export const withAnswer = (question: string, answer: string) =>
  question.replace(/(?<![？?：:])$/, '：').replace(/\?$/, '? ') + answer;

/** Whatever asks has one of these, and a list that only counts its lines "A. 热传导" has none. */
export const ASKING = new RegExp(
  [
    String.raw`[?？√✓✔☑]|\[[xX]\]|_{2}|＿{2}|答案|解析|解[:：]|(?<![问主专课话标])题|[单多]选|选[择出项A-H]|[下如]列|[，,]求|(?<![申聘邀])请`,
    // "( B )" and "是（乔达摩）", but not "(前额)" or "V(G)"
    String.raw`[^\sA-Za-z][^\S\n]*(?:[(（]|(?<=[是为在于以了由称叫到的有])[(（][^()（）\n]{0,11})[\sA-H√×✓对错TF，、,]{0,9}[)）]|^[(（][\sA-H√×✓对错]+[)）]\s*\d`,
    // "西岳是" over "A. 泰山", or beside it "B. 华山", and a key: "1-3 ABB"
    String.raw`(?:[的是为在于有指明映]|体现)[：:]?\s+[(（]?A[\s.．、)）]|^[^\S\n]*A[.．、].*。$|A[.．、)）].{1,80}[^\S\n]B[.．、)）]|^[ \t\d.、:：;；,，-]*[A-H][ \tA-H\d.、:：;；,，-]*$`,
    String.raw`[a-z] \(\d+\) |Translate|Choose|Fill`,
  ].join('|'),
  'm',
);
