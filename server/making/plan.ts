import type { PlanPhase, PlanTask } from '../plans/records';

type Lesson = { id: number; title: string; course_id: number };
type Wish = { title: string; weeks: number; mastery: number; lessons: Lesson[] };
type Week = {
  phases: Pick<PlanPhase, 'title' | 'description'>[];
  tasks: Omit<PlanTask, 'id' | 'plan_id' | 'week_no'>[];
};

const STAGES = ['打基础', '理解与练习', '强化', '冲刺与回顾'];
/** What there is to do of a topic that no course tells of. */
const STEPS = ['通读要点', '整理笔记', '做一组练习', '订正错题', '合上书复述'];
const FEWEST = 3;
const MOST = 6;
const WORKDAYS = 5;

/** The weeks of a plan: the lessons of a course in their order, or steps of learning where there is none. */
export function makePlan({ title, weeks, mastery, lessons }: Wish): Week[] {
  // Whoever wants to master more takes longer for each task.
  const est_minutes = Math.round((20 + mastery / 4) / 5) * 5;
  const perWeek = Math.min(MOST - 1, Math.max(FEWEST - 1, Math.ceil(lessons.length / weeks)));
  return Array.from({ length: weeks }, (_, week) => {
    const own = lessons.slice(week * perWeek, (week + 1) * perWeek);
    const stage = STAGES[Math.floor((week * STAGES.length) / weeks)] ?? '';
    const studied = own.map((lesson) => ({
      title: `学习「${lesson.title}」`,
      description: '读完这一节，再做一遍配套练习。',
      node_id: lesson.id,
      course_id: lesson.course_id,
    }));
    const steps = STEPS.slice(0, Math.max(0, FEWEST - studied.length)).map((step) => ({
      title: `${title}：${step}`,
      description: `第 ${week + 1} 周，${stage}。`,
      node_id: null,
      course_id: null,
    }));
    const review = {
      title: '本周回顾',
      description: '重做错题，复习忘掉的闪卡。',
      node_id: null,
      course_id: null,
    };
    const tasks = [...studied, ...steps, review].slice(0, MOST).map((task, order_no, all) => ({
      ...task,
      est_minutes,
      suggested_count: 1,
      order_no,
      day_no: 1 + Math.floor((order_no * WORKDAYS) / all.length),
    }));
    const left = week === weeks - 1 ? lessons.length - weeks * perWeek : 0;
    const description = [`目标掌握 ${mastery}%`, left > 0 && `还有 ${left} 节没有排进来，计划长一些就放得下`];
    return {
      phases: [
        { title: `${stage} · 第 ${week + 1} 周`, description: description.filter(Boolean).join('；') },
      ],
      tasks,
    };
  });
}
