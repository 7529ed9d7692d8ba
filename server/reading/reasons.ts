/** Why a file can't be read, in words for the learner. */
export const EMPTY = '文件是空的，请检查后重新上传';
export const WORDLESS = '文件里没有文字';
export const ONLY_PICTURE = '图片里没有文字，请换一张有字的图片';
export const BLURRED = '图片里的字认不出来：拍得更近、更清楚一些再试；只认得中文和英文';
export const LOCKED = '文件有密码，请去掉密码后重新上传';
export const BROKEN = '文件已损坏或不完整，请重新导出后再上传';
export const TOO_MUCH = '内容太多，请分成几份再上传';
export const UNKNOWN = '这种文件读不出文字';
export const AS_JPG = '这种图片读不出文字，请存成 JPG 后重新上传';
export const saveAs = (ending: string) => `读不出这种旧版文件，请另存为 ${ending} 后重新上传`;

/** Stands for a character in a picture that can't be told for sure; typed texts have "□" for other things. */
export const UNCLEAR = '▢';
export function unclearIn(text: string) {
  const count = text.split(UNCLEAR).length - 1;
  return count ? `有 ${count} 个字认不准，在原文里用 ${UNCLEAR} 标出了` : '';
}
