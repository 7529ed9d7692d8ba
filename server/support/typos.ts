import { typedWordsOf } from '../making/study/words';

/** The first character of each sound, from "a" and "ai" to "zuo": in between, all sound alike. */
const SOUNDS =
  '吖哎安肮凹八掰扳邦勹卑奔崩逼边标憋玢冫拨逋擦猜参仓操册岑噌叉拆觇伥抄车抻柽吃充抽出揣巛疮吹春踔呲匆凑粗汆崔村搓哒呆丹当刀得灯氐嗲掂刁爹丁丢东都嘟端堆吨多婀诶恩儿发帆匚飞分丰缶夫旮该甘冈皋戈给根庚工勾估' +
  '瓜乖关光归丨呙哈咳顸夯蒿诃黑痕亨轰侯乎花怀欢肓灰昏耠讥加戋江艽阶巾京冂纠居娟噘军咔开刊康尻苛肯吭空抠刳夸蒯宽匡亏坤扩垃来兰啷捞仂雷塄哩俩奁良撩咧拎伶溜龙娄噜驴娈掠抡罗妈埋颟邙猫么没门虻咪宀喵咩民名谬摸' +
  '哞毪拿乃囡囔孬疒馁恁能嗯妮拈娘鸟捏您宁妞农耨奴女暖疟挪噢讴趴拍潘乓抛呸喷怦丕偏剽氕姘乒钋剖仆七掐千呛悄且亲青邛丘区悛炔逡蚺禳娆惹人扔日戎柔如阮蕤闰若仨塞三桑搔色森僧杀筛山伤捎奢申升尸收书刷衰闩双水吮说' +
  '厶忪嗖苏狻虽孙唆他胎坍汤涛忑疼剔天佻帖厅通偷凸湍推吞乇挖歪弯尢危温翁挝乌夕呷仙乡枭些心星凶休吁轩靴勋丫恹央幺掖一因应哟佣优纡鸢曰晕匝灾糌赃遭则贼怎增扎斋沾张钊蜇贞争之中州朱抓拽专妆隹肫拙孜宗邹租钻嘴尊' +
  '嘬';
const { compare } = new Intl.Collator('zh-u-co-pinyin');
function soundOf(character: string) {
  let [from, to] = [0, SOUNDS.length];
  while (from < to) {
    const middle = (from + to) >> 1;
    if (compare(SOUNDS[middle] ?? '', character) <= 0) from = middle + 1;
    else to = middle;
  }
  return from;
}
const soundsOf = (word: string) => [...word].map(soundOf).join(' ');

/** What learners ask for, by its sound. */
const MEANT = new Map(
  `提醒 明天 后天 今晚 明早 明晚 早上 上午 中午 下午 晚上 每天 闹钟 计划 安排 复习 考试 笔记 资料 取消 日历 错题 题库 闪卡`
    .split(' ')
    .map((word) => [soundsOf(word), word]),
);
/** They look alike, or are a word themselves. */
const ALIKE: [typed: RegExp, meant: string][] = [
  [/复刁/g, '复习'],
  [/按排/g, '安排'],
  [/(?<!教)资科(?![一二三四])/g, '资料'],
  [/退出登陆/g, '退出登录'],
  [/题型(?=我)/g, '提醒'],
];
const NUMBER = /^[\d一二两三四五六七八九十]/;

/** A message with its usual typing errors mended: two characters that are no word, and sound like one that learners use. */
export function mended(text: string) {
  let said = text;
  const words = typedWordsOf(text);
  const borders = new Set(
    words.map(
      (_, place) =>
        words
          .slice(0, place)
          .map(({ word }) => word)
          .join('').length,
    ),
  );
  for (let at = 0; at + 1 < text.length; at++) {
    const pair = text.slice(at, at + 2);
    const meant = MEANT.get(soundsOf(pair));
    if (!meant || typedWordsOf(pair).length < 2) continue;
    const [before, next] = [text.slice(0, at), text.slice(at + 2)];
    // "后天下舞四点" falls into other words; "考十门" is none of these.
    const isWhole = borders.has(at) && (borders.has(at + 2) || !next);
    const isTimed = /[天日]$/.test(before) && NUMBER.test(next);
    if (isTimed || (isWhole && (!NUMBER.test(pair.slice(1)) || NUMBER.test(next))))
      said = said.slice(0, at) + meant + said.slice(at + 2);
  }
  return ALIKE.reduce((rest, [typed, meant]) => rest.replace(typed, meant), said);
}
