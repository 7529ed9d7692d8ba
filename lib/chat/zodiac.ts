/** From month and day as one number: 520 is the 20th of May. */
const SIGNS: [start: number, end: number, name: string, icon: string][] = [
  [1222, 1231, '摩羯座', '♑'],
  [101, 119, '摩羯座', '♑'],
  [120, 218, '水瓶座', '♒'],
  [219, 320, '双鱼座', '♓'],
  [321, 419, '白羊座', '♈'],
  [420, 520, '金牛座', '♉'],
  [521, 621, '双子座', '♊'],
  [622, 722, '巨蟹座', '♋'],
  [723, 822, '狮子座', '♌'],
  [823, 922, '处女座', '♍'],
  [923, 1023, '天秤座', '♎'],
  [1024, 1122, '天蝎座', '♏'],
  [1123, 1221, '射手座', '♐'],
];

/** The sign of a date like "1990-05-20"; null while there is none. */
export function getZodiac(date: string) {
  const [, month = '', day = ''] = date.split('-');
  const key = Number.parseInt(month, 10) * 100 + Number.parseInt(day, 10);
  const sign = SIGNS.find(([start, end]) => start <= key && key <= end);
  return sign ? { name: sign[2], icon: sign[3] } : null;
}
