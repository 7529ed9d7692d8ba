import { areRemarks } from './learnt/remarks';

/** What stands around a text on a page; a single one may belong to it. */
const OF_PAGE =
  /赞同?|收藏|评论|转[发载]|关注|登[录陆]|注册|举报|打印|(?:来源|作者|编辑|推荐|浏览|发布者)[：:]|热门|隐私|用户|协议|备案|首页|下载|搜索|手机版|客户端|字号|网友|纠错|正文|网盘|扫码|声明|阅读|点击|更多|回复|分享|往期|领取|限时|免费|在看|原创|发表于|蓝字|上传|本站|版权/g;
const SURELY_OF_PAGE =
  /https?:|\d[-./]\d+ \d+:\d\d|微信|公众号|^END$|第\s?\d+\s?页|启用前|^本[章节课书文](?!科)|往期|copyright|ICP|点击查看|^猜你|^(?:相关|热门|推荐)(?:阅读|推荐|文章|搜索|内容|链接|话题|新闻|问题)|[上下]一[篇页]|^字[号体][：:]|网站(?:首页|地图)|发布时间|浏览次数|免责声明|侵权.*删|加群|\S \| \S|(?:首页|位置\S*) > |\S > [^>：:]+ > \S|>>/i;

const unquoted = (text: string) => text.replace(/[“"「][^”"」]*[”"」]/g, '');

/** A page tells of itself in several such words at once. */
export const isOfPage = (text: string) =>
  SURELY_OF_PAGE.test(text) || new Set(unquoted(text).match(OF_PAGE)).size > 1;

/** Whether words say nothing of the matter: its writer speaks to themselves, or a page of itself. */
export const isAside = (text: string) => isOfPage(text) || areRemarks(text);
