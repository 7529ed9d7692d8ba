/** The dictionary takes many a thing for a person; families and titles tell them apart. */
const FAMILIES =
  '赵钱孙李周吴郑王冯陈褚卫蒋沈韩杨朱秦许何吕张孔曹严华金魏陶姜谢邹窦章苏潘葛范彭鲁韦马方任袁柳史唐薛贺汤罗毕安常齐康伍余元顾孟黄穆萧尹姚邵汪毛戴宋庞熊纪舒屈项祝董梁杜阮季贾路江童颜郭梅林徐邱骆高夏蔡田樊胡霍万卢莫房丁邓洪包诸左石崔吉程裴陆荣段侯班仲宁甘武刘白欧司阎隋汉';
const TITLED = /[宗祖帝王]$/;

export const isPerson = ({ text, tag }: { text: string; tag: string }) =>
  tag === 'nrt' ||
  (tag === 'nr' && text.length > 1 && (FAMILIES.includes(text[0] ?? '') || TITLED.test(text)));
