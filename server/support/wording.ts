import { SAME_WORDS } from './same-words';

/** What questions are made of, whatever they ask for. */
const ASKING = `
请问 学校 公司 单位发 开启 是哪天 效果好 效果 有人 界面 页面 显示 好像 发现 半天 突然 合适 出来
ai 保存 照片 颜色 红色 蓝色 白色 黑色 开始 取消 制定 模式 结果 原来 回复 联系
天数 所有 全部 整个 直接 自动 单独 学习 每天 每日 老师 手机里 手机 最好 回事 今天
以前 之前 怎么样 怎么办 怎么 怎样 咋样 咋 如何 为什么 什么 啥 干嘛 哪里 哪儿 哪个
哪些 哪 可以 可不可以 能不能 能否 是否 是不是 有没有 多少 一直 总是 老是 已经 现在
目前 一个 一下 一些 我们 你们 他们 自己 希望 支持 功能 软件 应用 翎学 app 时候
地方 东西 这个 那个 这些 那些 需要 应该 到底 里面 上面 怎么回事
`;
const SMALL =
  '[的了吗呢吧啊呀嘛是在把被和与跟能有会要想做弄搞办到给不没我你他它这那一个几多去来上里下就都还也很太用让得着过只先再从对为以或后前时中点次些帮请份套张门道背]|[^a-z\\d\\u4e00-\\u9fff]+';

/** Of words that tell little, and of single letters that no line names. */
const WEAK = 0.3;
/** Of what no line names, however long it is. */
const MOST_UNKNOWN = 2;
const LONGEST = 300;

/** A word of a question, and what it stands for. */
export type Named = { word: string; stands: string; weight: number; isDeed: boolean };

/** What each word stands for. */
const standing = new Map(
  SAME_WORDS.trim()
    .split('\n')
    .flatMap((line) => {
      const isWeak = line.startsWith('~');
      const isDeed = line.startsWith('!');
      const words = line.replace(/^[~!]/, '').split(' ');
      return words.map(
        (word) => [word, { stands: words[0] ?? '', share: isWeak ? WEAK : 1, isDeed }] as const,
      );
    }),
);
/** The longest first. */
const anyOf = (words: Iterable<string>, ...more: string[]) =>
  new RegExp([...[...words].sort((one, other) => other.length - one.length), ...more].join('|'), 'g');
const KNOWN = anyOf(standing.keys());
const ASKED = anyOf(ASKING.trim().split(/\s+/), SMALL);

/** What a question or a title names, each thing by one word for all that learners call it. */
export function wordingOf(text: string): Named[] {
  // "能不能用微信" isn't "不能用".
  const asked = text.slice(0, LONGEST).toLowerCase().replaceAll('能不能', ' ');
  const named = [...asked.matchAll(KNOWN)].map(({ 0: word }) => {
    const { stands = word, share = 1, isDeed = false } = standing.get(word) ?? {};
    return { word, stands, weight: share * word.length, isDeed };
  });
  const others = asked.replace(KNOWN, ' ').replace(ASKED, ' ').split(' ').filter(Boolean);
  return [
    ...named,
    ...others.map((word) => ({
      word,
      stands: word,
      weight: word.length > 1 ? MOST_UNKNOWN : WEAK,
      isDeed: false,
    })),
  ];
}
