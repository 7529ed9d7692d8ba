import { rarityOf, wordsOf } from './words';

/** The dictionary takes many a thing for a person; families and titles tell them apart. */
const FAMILIES =
  '赵钱孙李周吴郑王冯陈褚卫蒋沈韩杨朱秦许何吕张孔曹严华金魏陶姜谢邹窦章苏潘葛范彭鲁韦马方任袁柳史唐薛贺汤罗毕安常齐康伍余元顾孟黄穆萧尹姚邵汪毛戴宋庞熊纪舒屈项祝董梁杜阮季贾路江童颜郭梅林徐邱骆高夏蔡田樊胡霍万卢莫房丁邓洪包诸左石崔吉程裴陆荣段侯班仲宁甘武刘白欧司阎隋汉';
const DOUBLE_FAMILIES = /^(?:诸葛|欧阳|司马|司徒|上官|皇甫|长孙|公孙|令狐|慕容|东方|夏侯)/;
const TITLED = /[宗祖帝王]$/;
/** "司法权" is no Mr 司. */
const isWord = (text: string) => text.length > 1 && rarityOf(text) < 7.8;
const NO_PERSON = /联军$|^.[金银铜铁锡]$|^白话|^唐宋|[诗词]$|[一二三四五六七八九十]$/;
/** Marks names that no dictionary knows, once the text has told that they are people. */
const PERSON = 'nrt';

export const isPerson = ({ text, tag }: { text: string; tag: string }) =>
  tag === PERSON ||
  (tag === 'nr' &&
    text.length > 1 &&
    !NO_PERSON.test(text) &&
    ((text.length < 4 && FAMILIES.includes(text[0] ?? '') && !isWord(text.slice(0, -1))) ||
      DOUBLE_FAMILIES.test(text) ||
      TITLED.test(text)));

const AFTER_NAME =
  '提出|认为|提倡|主张|指出|发现|发明|创立|创作|首创|最早|首次|通过|利用|用|把|将|在|于|和|与|的|是|、|，|。';
/** "瑞士心理学家皮亚杰把…", "代表人物是阿特金森。", "布鲁纳提倡…" */
const INTRODUCED = [
  new RegExp(
    `(?:[学画书作政思哲专军]家|诗人|词人|学者|教授|皇帝|总统|代表人物[是有])(\\p{Script=Han}{2,6}?)(?=${AFTER_NAME})`,
    'gu',
  ),
  /(?<=^|[，。；、\s])(\p{Script=Han}{2,6}?)(?=提出|认为|提倡|主张|发明|创立)/gmu,
];
const NAME = /^(?:nr|nz|x)/;
const NO_NAME = /^(?:[vdpcur]|ul|uj)/;

/** People that a text speaks of, also those with names from abroad. */
export function peopleIn(text: string) {
  const named = INTRODUCED.flatMap((form) => [...text.matchAll(form)].map(([, name = '']) => name));
  const isName = (name: string) => {
    const [first, ...others] = wordsOf(name);
    return (
      !!first && NAME.test(first.tag) && !/^[这那]/.test(name) && !others.some(({ tag }) => NO_NAME.test(tag))
    );
  };
  return new Set(named.filter(isName));
}
