import { typedWordsOf, type Word } from '../../making/study/words';

const NOT_FAMILY = '(?![妈爸家们哥姐弟妹爷奶])';
/** "提醒我下", but not "提醒我下楼" */
const BRIEFLY = '(?:一[下声次]|着点|下(?=我|[^一-龥]|$))?';
/** To be told: "提醒我一声", "喊我", "跟我说一声", "别让我忘了". */
const CALLS = `(?:别|不要)(?:让我|给)?(?:忘|错过)[了记]?|提醒(?:我${NOT_FAMILY})?${BRIEFLY}(?:我${NOT_FAMILY})?|(?<!大)(?:[叫喊催吼戳敲吵闹]醒?|通知|告诉|call)${BRIEFLY}我${NOT_FAMILY}${BRIEFLY}|(?:[跟和]我)?[说吱][一个]声|[盯看]着点`;
/** To have it written down: "记一下", "排上", "加到日历里", "设个闹钟". */
const NOTES = [
  '(?:安排|设置|添加|新建|创建|[记写加放存标排定订设弄整建留空])(?:[到进入在]?(?:我的?)?日[历程]表?(?:里面?|[中上])?|一?[个条]?的?(?:闹[钟铃]|提醒|日程|备忘)|个(?:事[儿情]?|东西)|一[下笔]|下来|出来|进去|(?<!放)[上下着住](?![课学班午周个载单]))',
  '的?闹[钟铃]|日[历程]表?[里中上]|备忘(?:一下)?',
  '(?<=[帮给替]我|帮忙|请)[记排加标](?!课)',
].join('|');
const ASKS = new RegExp(`(?:${NOTES})?((?:${CALLS})+)|(?:${NOTES})`);

const setOf = (words: string) => new Set(words.trim().split(/\s+/));
/** They only say that something is to be, or stand between it and its time. */
const LIGHT = setOf(`
  算 算了 要 想 想要 得 该 能 可以 需要 应该 打算 记得 忘 忘了 忘记 怕 有 是 说 老 开始 起 结束 前 之前 以前 后 左右 多 那天 当天 时候 到时候 时间 千万
  好像 估计 可能 留意 待会儿 等会儿 一会儿 设置 添加 新建 请 帮 帮忙 麻烦 拜托 谢谢 辛苦 求 求求 安排 排 啊 哦 噢 哎 诶 哈 行 很 急 顺便 另外 接着 然后 每次 一下 还有
`);
/** They lead to something, and are nothing by themselves. */
const LINKS = setOf(
  '叫 喊 到 至 去 来 在 给 让 把 从 和 跟 再 加 改 换 挪 调 定 设 放 记 成 看着 点 问题 办 弄 改成 换成 推迟 提前 延后',
);
const SMALL = /^(?:r|c|e|o|y|u[^g]*|d.*|ad)$/;
/** "别吃早饭", "早点睡", "还书" */
const TELLS = /^[不别没早晚按准还再约和跟]/;
const FAMILY = /^[妈爸哥姐弟妹爷奶]/;
const COUNTS = /^[mq]$/;
/** A clause that begins so tells why, and not what: "我记性差", "不然又迟到" … */
const ASIDE = /^[我你他她它咱人]|^(?:不然|否则|再[晚不]|因为|要不|省得|免得|毕竟|反正)|[呢前]$/;

/** "能不能", "好不好", "可不可以" */
const ASKS_WHETHER = /(.)不\1(?:以)?/g;

/** "别睡过了", "省得又迟到了" */
const WARNS = /(?:别|免得|省得)[^\s，,]*了/;
/** How many, and not what: "记三件事：…", "每天滴三次眼药水". */
const COUNTED = /(?<![第\d])[2-9两俩三四五六几](?:次|[个件](?:事[儿情]?|提醒|闹钟))/;
/** What led to it: "报了个瑜伽课", "买了场演唱会的票". */
const GOT = /^\s*我?.{1,2}了一?[个场节次门堂份张](?=..)/;

/** Goes on with what was named: "顺便买瓶水", "带上身份证", and "G102" after "高铁". */
const ADDS = /^(?:顺便|记得|然后|还[要有]|并|带|和|以及)/;

const isSmall = ({ word, tag }: Word, next?: Word) => {
  if (LIGHT.has(word) || !/[\p{L}\p{N}]/u.test(word)) return true;
  if (word === '还') return !!next && LIGHT.has(next.word);
  return SMALL.test(tag) && !TELLS.test(word) && !(tag === 'r' && FAMILY.test(next?.word ?? ''));
};

/** What a few words call a thing, without those whose kind says nothing of it: "吧大概" is nothing, "要去银行换卡了" is "去银行换卡". */
function nameOf(text: string) {
  const told = text.replace(COUNTED, '').replace(ASKS_WHETHER, ' ').replace(GOT, ' ');
  // "别吃东西了" may also be all that is to be done.
  const words = typedWordsOf(told.replace(WARNS, ' ').trim() || told);
  let [from, to] = [0, words.length];
  for (let word = words[from]; word && from < to && isSmall(word, words[from + 1]); word = words[from]) {
    from++;
    // "有一场面试", "还有个会"
    if (/有$/.test(word.word)) while (from < to - 1 && COUNTS.test(words[from]?.tag ?? '')) from++;
  }
  for (let word = words[to - 1]; word && to > from && isSmall(word); word = words[to - 1]) to--;
  const rest = words.slice(from, to);
  const isThing = rest.some(
    ({ word, tag }) => /^(?:[nvijltx]|eng|ug)/.test(tag) && /\S/.test(word) && !LINKS.has(word),
  );
  return isThing ? rest.map(({ word }) => word).join('') : '';
}

/** What some words say is to be done, and whether they ask to be told of it or to have it noted down. */
export function namedIn(text: string) {
  const [before = '', call, after = ''] = text.split(ASKS);
  const asks = ASKS.test(text);
  // "老师让我明天去办公室"
  const name = nameOf(after) || (/[让说]我?们?\s*$/.test(before) ? '' : nameOf(before));
  const isAside = !asks && ASIDE.test(text);
  return { name, asks, isCalled: !!call, isAside, isMore: ADDS.test(text) || !/\p{Script=Han}/u.test(name) };
}
