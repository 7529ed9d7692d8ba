import type { Tool } from './agents';

/** What the assistants do for learners, with words that get it, and the tool that each needs. */
const ABILITIES: [told: string, tool?: Tool][] = [
  ['**弄懂知识点**：从你的资料、闪卡和题目解析里找答案，并注明出处', 'search_material'],
  ['**找资料**：公开的课程、题库和闪卡，如“找法考的题库”', 'recommend_resources'],
  ['**排计划**：如“三个月准备法考，每天一小时”，确认后写进日历', 'plan_study'],
  ['**设提醒**：如“后天下午3点提醒我取快递”，确认后写进日历；改时间、取消也直接说', 'plan_study'],
  ['**看进度**：如“今天该学什么”“我有几道错题”“昨天学了什么”'],
  ['**整理文件**：如“生成一份关于诉讼时效的文件”', 'process_file'],
  ['**清理资料**：如“删除资料《讲义》”，确认后移到回收站', 'remove_material'],
  ['**打开小工具**：如“做一张证件照”“扫描试卷”“用讲义出题”', 'open_plugin'],
];
export const CANNOT = '让手机响铃或弹出通知、上网查找、报名、查成绩、付款、联系别人';

/** As a list of what an assistant with these tools does. */
export const abilitiesWith = (may: (tool: Tool) => boolean = () => true) =>
  ABILITIES.flatMap(([told, tool]) => (!tool || may(tool) ? `- ${told}` : [])).join('\n');
