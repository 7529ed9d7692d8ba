import { wordsOf } from './words';

/** Who learns, and how: it speaks of the exam, of learning or of the day, and not of the matter. */
const OF_LEARNER = new RegExp(
  [
    '(?<![自本超敌忘无])我(?![国军党们方])|[你您咱]|楼主|小编|(?<![二三四五六七八九十])大家|谢谢|收到(?![一-鿿])|加油|哈哈|听[清懂]',
    '考生|(?:没|要|先)背|背(?:熟|会|完|下来)|抄[了完]|^复习|刷题|错题|[做选答写]错|选反|老是?记?(?:错|混|忘)|[别易爱又容]混|搞[混反]|弄反',
    '[今明昨][天晚]|^(?:[上下这]个?(?:周|星期|礼拜|月|次)|周[一二三四五六日天末])',
  ].join('|'),
);
/** "国民党一大是1924？？", "（年份没记下来）": its writer isn't sure, or has to look it up. */
export const UNSURE =
  /没(?:太?懂|听[清见到]|记[全下上到])|记不[太大]?清|存疑|[?？]{2}|回[头去]再?[查问]|[待再]查|不[太大]?确定(?!性)|问.{0,2}老师|好像(?!.*[样似])|(?:应该|大概|可能)[^，。；]*吧/;

/** What stands around a text on a page; a single one may belong to it. */
const OF_PAGE =
  /赞同?|收藏|评论|转[发载]|关注|登[录陆]|注册|举报|打印|(?:来源|作者|编辑|推荐|浏览|发布者)[：:]|热门|隐私|用户|协议|备案|首页|下载|搜索|手机版|客户端|字号|网友|纠错|正文|网盘|扫码|声明|阅读|点击|更多|回复|分享|往期|领取|限时|免费|在看|原创|发表于|蓝字|上传|本站|版权/g;
const SURELY_OF_PAGE =
  /https?:|\d[-./]\d+ \d+:\d\d|微信|公众号|^END$|第\s?\d+\s?页|启用前|^本[章节课书文](?!科)|往期|copyright|ICP|点击查看|^猜你|^(?:相关|热门|推荐)(?:阅读|推荐|文章|搜索|内容|链接|话题|新闻|问题)|[上下]一[篇页]|^字[号体][：:]|网站(?:首页|地图)|发布时间|浏览次数|免责声明|侵权.*删|加群|\S \| \S|(?:首页|位置\S*) > |\S > [^>：:]+ > \S|>>/i;

const unquoted = (text: string) => text.replace(/[“"「][^”"」]*[”"」]/g, '');

/** "2027考研西医综合 · 赵宇整理", "主讲：陈印" */
const CREDIT =
  /^[^《》。；]*(?:[·•|｜丨]|(?:考|讲义|笔记|资料|复习).*\s)\s*([\p{Script=Han}\w ]{2,8})(?:整理|汇总|编写|编著|主编|主讲|制作)$/u;
/** Whether a line tells who wrote the text. What the dictionary doesn't know is a name: "资料整理" is a task. */
export const isCredit = (text: string) =>
  wordsOf(CREDIT.exec(text.trim())?.[1] ?? '').some(({ tag }) => /^(?:x|nr)/.test(tag));

const WRITTEN_BY =
  /^(?:(?:主讲|授课|任课|指导)(?:老师|教师|人)?|(?:整理|编写|发件|上传|更新)(?:人|者|时间|日期)|姓名|学号|班级(?=.{2,9}班$))\s*[：:]/;
/** "10.12 周一第三节", "9月8号 上午第二节 历史" */
const LESSON =
  /^(?:\d[\d年月日号./-]+\s*|(?!第))(?:(?:(?:周|星期|礼拜)[一二三四五六日天末]|[上下]午|晚上|晚?自习|早读|第[一二三四五六七八九十\d-]+节课?)[\s，,]*)+(?:(?<=\s)\p{Script=Han}{2,4})?$/u;
/** A text without whose notes these are, and of which lesson: that says nothing of the matter. No line goes. */
export const withoutSheet = (text: string) =>
  text.replace(/\S.*/g, (line) => (WRITTEN_BY.test(line) || LESSON.test(line) ? '' : line));

/** A page tells of itself in several such words at once. */
export const isOfPage = (text: string) =>
  SURELY_OF_PAGE.test(text) || new Set(unquoted(text).match(OF_PAGE)).size > 1;

/** Whether words say nothing of the matter: its writer speaks to themselves, or a page of itself. */
export const isAside = (text: string) => OF_LEARNER.test(unquoted(text)) || isOfPage(text) || isCredit(text);
