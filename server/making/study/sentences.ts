/** "第十条　建立劳动关系，应当订立书面劳动合同。" */
export const ARTICLE =
  /^\**第[\d一二三四五六七八九十百千零]+条(?:之[一二三四五六七八九十]+)?(?:第[一二三四五六七八九十]+[款项])*\**[ 　]+/;
const SENTENCE =
  /[^。！？]*?(?:(?<!\b(?:Dr|Mr|Mrs|Ms|St|Prof|No|Fig|vs|[A-Z]))\.(?=\s+[A-Z“"])|\.(?=\s+(?:The|An?|It|In|This|These|They|When|If|But|He|She|We)\b)|(?:[。！？]|[!?](?![$\w]))+[”’」』）)]*(?:（(?![\d一二三四五六七八九十]+）)[^（）]*）)?|$)/g;
/** The sentences of a line. */
export const sentencesOf = (line: string) =>
  (line.match(SENTENCE) ?? []).flatMap((sentence) => sentence.trim() || []);

/** How long a text is to read, in Chinese characters. */
export const lengthOf = (text: string) => (/\p{Script=Han}/u.test(text) ? text.length : text.length / 2.5);
