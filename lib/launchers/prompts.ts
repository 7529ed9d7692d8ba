/** What the launchers put into a chat's input. The English words name what the server's assistants know and use. */

export const STUDY_PLANNER_PROMPT_CHAT =
  '我想制定一份学习目标计划。请先问我：想在多久内达到什么成果、工作日每天大约能投入多少分钟、是否有指定教材或课程。然后请你先做一次资料检索帮我找几份权威参考链接，再给出一版按周拆分的学习草案，确认起始日期后再写入日历。';

export const STUDY_PLANNER_PROMPT_FROM_NOTE_LINK = `我想根据一篇社交笔记或转载的学习路径，生成我可以跟做的日程计划。
请先让我粘贴以下内容之一：① 小红书/B站动态/知乎等平台的笔记链接，或② 笔记正文（可复制段落即可）。如果你能联网检索，请结合检索内容提炼学习目标、阶段和节奏；若链接无法抓取，仅根据我在对话里粘贴的文字分析即可。
请再问我每天在「工作日 / 周末」各能投入的大约分钟数和计划起始偏好，给出按日拆分的学习草案（含轻量化任务与大块学习时间），等我确认起始日期后再写入日历草稿。`;

export const STUDY_PLANNER_PROMPT_PICK_FROM_MY_COURSES =
  '我想根据我在学的课程制定学习计划。请先参考 learning_context 里「用户已加入的课程」，用 send_chat_card 给我推送几张 course_card 让我选一门或几门作为主修，再问我时间与目标，然后拆解并写入 study_plans 草稿。';

export const RESOURCE_FINDER_PROMPT_CHAT =
  '我想找一些适合的公开学习资源。请根据我下面的具体需求，从资源目录里选几条最相关的，调用 recommend_resources 推卡片给我，并在文字里简单说下每条为什么适合你。';

export const studyPlannerPromptFromCourse = (title: string | undefined, courseId: number) =>
  `我想基于我已加入的《${(title || '未命名课程').trim()}》（course_id=${courseId}）制定按周的学习计划。请先参考我在 learning_context 中的课程与进度信息，再问我截止日期、工作日每天可投入时段；然后用 add_plan_items 等工具把 phase/task 写入 study_plans 草稿，不要只用 Markdown 假装已入库。`;

export type ScheduleWishes = {
  courseTitle?: string;
  defaultStartDate?: string;
  defaultDailyMinutes?: number;
};

export const twoWeeksPrompt = ({
  courseTitle,
  defaultStartDate,
  defaultDailyMinutes = 60,
}: ScheduleWishes) => {
  const subject = courseTitle ? `课程「${courseTitle}」` : '我的课程';
  const start = defaultStartDate ? `从 ${defaultStartDate}` : '从今天起';
  return `请帮我安排${subject}${start}的 2 周学习计划，工作日每天 ${defaultDailyMinutes} 分钟。先给出建议方案，确认后再写入日历。`;
};
