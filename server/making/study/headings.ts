const COUNT = '[一二三四五六七八九十百零〇\\d]+';
const NUMBER = new RegExp(
  `^(?:第\\s?${COUNT}\\s?(?:[编篇部卷](?![落分])|[章讲节课目框](?!课)|单元|专题|模块)|(?:专题|考点|知识点|第)${COUNT}步?(?=[：:\\s])|${COUNT}、|[（(]${COUNT}[)）]|\\d+(?:\\.\\d+)+\\.?(?![.\\d~～%-])|\\d+[.．]|(?:\\d{1,2}|[一二三四五六七八九十]{1,2})(?=\\s+\\D))[\\s:：]*`,
);

/** A heading without its number: "细胞膜的功能". */
export const nameOf = (title: string) => title.replace(NUMBER, '') || title;
