import { DAY } from '../clock';
import type { Context } from '../context';
import type { Release } from '../support/records';

type Note = Omit<Release, 'id' | 'published_at'> & { daysAgo: number };

const notes: Note[] = [
  {
    daysAgo: 62,
    entry_type: 'notice',
    title: '翎学开始内测',
    version_tag: '0.8.0',
    body: '感谢每一位最早的学员。内测期间的学习记录会完整保留到正式版。',
  },
  {
    daysAgo: 48,
    entry_type: 'new',
    title: '闪卡可以听了',
    version_tag: '0.8.2',
    body: '通勤路上不方便看屏幕时，让翎学把卡片读给你听。',
    bullets: [
      { strong: '听卡', text: '依次朗读正面和背面，点击卡片可以提前翻面' },
      { strong: '语速', text: '在朗读设置里调整，下次打开仍然有效' },
    ],
  },
  {
    daysAgo: 47,
    entry_type: 'fix',
    title: '修复练习记录偶尔少算一题',
    version_tag: '0.8.3',
    body: '网络不稳定时提交的答案，现在恢复网络后会自动补上。',
  },
  {
    daysAgo: 35,
    entry_type: 'new',
    title: '模拟考试与试卷中心',
    version_tag: '0.9.0',
    body: '按题型和难度组一份试卷，像真正考试一样计时、交卷、看分数。试卷可以下载打印，学生版不含答案，教师版带答案和解析。',
    bullets: [
      { strong: '规则组卷', text: '设定题型、数量和分值，系统随机抽题' },
      { strong: '手动选题', text: '从题库里一道一道勾选' },
    ],
  },
  {
    daysAgo: 30,
    entry_type: 'offline',
    title: '旧版题库导入模板停用',
    version_tag: '',
    body: '旧模板不支持多选题和解析。请在题库的「批量导入」里下载新模板，已经导入的题目不受影响。',
  },
  {
    daysAgo: 21,
    entry_type: 'new',
    title: '从百度网盘导入资料',
    version_tag: '0.9.4',
    body: '授权一次，就能在翎学里浏览网盘，单击文件即可导入，也支持整个目录一起导入。',
  },
  {
    daysAgo: 14,
    entry_type: 'other',
    title: '首页更快了',
    version_tag: '0.9.6',
    body: '打开应用后先显示上次的内容，再在后台更新，弱网环境下也能马上接着学。',
  },
  {
    daysAgo: 14,
    entry_type: 'fix',
    title: '修复大号字体下按钮被遮挡',
    version_tag: '0.9.6',
    body: '',
    bullets: [{ text: '答题卡的提交按钮' }, { text: '日程编辑页的保存按钮' }],
  },
  {
    daysAgo: 6,
    entry_type: 'new',
    title: '学习计划可以排进日历',
    version_tag: '0.9.9',
    body: '说清目标和每天能投入的时间，得到一份按周拆分的计划。选一个起始日，任务就会出现在对应的日子里。',
  },
  {
    daysAgo: 1,
    entry_type: 'new',
    title: '翎学 1.0 正式发布',
    version_tag: '1.0.0',
    body: '从一份资料到每天的练习，现在是完整的一条路：上传资料，生成课程、闪卡和练习题，按自己的节奏学完，再把错题和忘掉的卡片捡回来。',
    bullets: [
      { strong: 'AI 伴学课', text: '一份资料或一个视频链接，生成按章节学习的课程' },
      { strong: '数据与复习', text: '今天学了多久、还有什么该复习，一眼看清' },
      { strong: '发现', text: '领取其他学员公开的题库、卡组和文件夹' },
    ],
  },
];

const PLACES = ['题库', '闪卡', '思维导图', '幻灯片', '课程', '资料库', '练习页', '错题本', '首页', '发现页'];
const MENDS = [
  '打开时偶尔闪一下',
  '返回后没有回到原来的位置',
  '夜间模式下文字看不清',
  '长标题挤出屏幕',
  '弱网时一直转圈',
  '重复点击会打开两次',
  '大号字体下排版错位',
  '横屏时按钮被遮住',
  '下拉刷新没有反应',
  '退出登录后还留着旧内容',
  '分享链接偶尔打不开',
  '键盘挡住输入框',
  '搜索空格没有结果',
  '列表顺序和网页端不一致',
  '切换标签时内容跳动',
  '图片加载失败后没有提示',
  '恢复网络后没有自动更新',
  '数量和列表对不上',
  '删除后角标没有更新',
  '长按没有反应',
];

/** The small mends between the versions, a few on most days. */
const mends = MENDS.flatMap((mend, week) =>
  PLACES.map(
    (place, day): Note => ({
      daysAgo: 61 - week * 3 - Math.floor(day / 4),
      entry_type: 'fix',
      title: `修复${place}${mend}`,
      version_tag: '',
      body: '',
    }),
  ),
);

export function seedReleases({ store: { releases } }: Context) {
  const all = [...mends, ...notes].toSorted((one, other) => other.daysAgo - one.daysAgo);
  for (const [place, { daysAgo, ...note }] of all.entries()) {
    // Each at another time of the day, and none ahead of now.
    const published_at = new Date(Date.now() - daysAgo * DAY - (all.length - place) * 3 * 60_000);
    releases.add({ ...note, published_at: published_at.toISOString() });
  }
}
