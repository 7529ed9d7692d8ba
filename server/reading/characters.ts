/** The characters from U+2E80 on: they look like these, and many Chinese documents are set with them. */
const RADICALS = [
  '·厂乛乚乙亻冂·刀刂卜㔾小小兀尣尢·巳幺彑彐忄心扌攵·旡日月歺母民氵氺灬爫爫丬牛犭王·目示礻·糹纟罓罒㓁冗·羊··耂肀聿肉',
  '·艹艹艹虎衤覀西见角·讠贝·车辶辶辶邑钅長镸长门·阝雨青韦页风飞食·飠饣·马骨鬼鱼鸟卤麦黄黾斉齐歯齿竜龙龜亀龟',
].join('');
const FIRST_RADICAL = 0x2e80;

/** Text with the ordinary characters in place of those that only look like them. */
export const ordinary = (text: string) =>
  text.replace(/[\u2e80-\u2fdf\uf900-\ufaff\ufb00-\ufb06]/g, (character) => {
    const radical = RADICALS[character.charCodeAt(0) - FIRST_RADICAL] ?? '·';
    return radical === '·' ? character.normalize('NFKC') : radical;
  });
