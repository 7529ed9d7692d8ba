/** Subjects that are written one after the other, by their first character where that is enough. */
const IN_A_ROW =
  /科学|高数|线代|概率论?|马原|毛概|思修|史纲|语文?|数学?|英语?|外语?|物理?|化学?|生物?|历?史|地理?|政治?|理/g;
const SCHOOL = ['语文', '数学', '英语', '物理', '化学', '生物', '历史', '地理', '政治'];
const CALLED: Record<string, string> = { 外: '英语', 理: '物理', 史: '历史' };
/** "中考语文化学" */
const FOR_EXAM = /^(?:[中高]考|考研|期[中末]|[初高][一二三])/;
/** These are one. */
const BETWEEN = /^(?:生物|物理)化学$/;
/** "历史地理生物", "语数英" */
function inARow(title: string) {
  const all = title.replace(FOR_EXAM, '');
  const names = all.match(IN_A_ROW) ?? [];
  const isShort = names.some(({ length }) => length < 2);
  const areSeveral = names.length > (isShort ? 2 : 1) && names.join('') === all && !BETWEEN.test(all);
  if (!areSeveral) return;
  return names.map((one) => CALLED[one] ?? SCHOOL.find((name) => name.startsWith(one)) ?? one);
}
const AND = /(?<=.{2})[、和跟与及](?=.{2})/g;
/** "综合素质和教育学", "物理化学、生物"; "法规与政策" is one where what the learner has is called just so. */
export function subjectsIn(title: string, known: string[] = []) {
  const isName = (at: number) => {
    const parts = [title.slice(at - 2, at), title.slice(at + 1, at + 3)];
    const called = known.filter((name) => parts.some((part) => name.includes(part)));
    return called.length > 0 && called.every((name) => name.includes(parts.join(title[at])));
  };
  const signs = [...title.matchAll(AND)].flatMap(({ index }) => (isName(index) ? [] : index));
  const all = [...signs, title.length].map((end, place) => title.slice((signs[place - 1] ?? -1) + 1, end));
  return inARow(all.join('')) ?? all.flatMap((one) => inARow(one) ?? one);
}
