import type { CourseNode } from '@/lib/api/courses';
import { isLesson } from '@/lib/courses/outline';
import type { PlanPhase, PlanTask } from '../../plans/records';

/** A lesson of a course, or a document of the learner's own. */
export type Lesson = { id: number | null; title: string; course_id: number | null };
type Wish = {
  title: string;
  weeks: number;
  mastery: number;
  lessons: Lesson[];
};
type Week = {
  phases: Pick<PlanPhase, 'title' | 'description'>[];
  tasks: Omit<PlanTask, 'id' | 'plan_id' | 'week_no'>[];
};

/** What there is to do in each quarter of a plan, beside learning what is new. */
const STAGES = [
  { name: '打基础', steps: ['通读要点', '整理笔记', '合上书复述', '做几道基础题'] },
  { name: '理解与练习', steps: ['做一组练习', '订正错题', '讲给自己听', '补全笔记'] },
  { name: '强化', steps: ['重做错题', '举例说明要点', '做一组难题', '画出知识结构'] },
  { name: '冲刺与回顾', steps: ['限时做一组题', '只看错题和星标', '默写要点', '把忘掉的再读一遍'] },
];
const HAS_NO_LESSONS =
  '资料库里没有找到这方面的资料，这里只排好了时间和步骤。把教材放进资料库，或者选一门课程再新建计划，就能按小节来排。';
/** What ends each week. */
export const REVIEW = '本周回顾';
/** Beside that. */
const FEWEST = 3;
/** So much of the time is for what is new. */
export const FOR_NEWS = 3 / 4;
export const WORKDAYS = 5;

/** What is still to be learnt of a course; of one that is finished, all of it once more. */
export function lessonsAhead<Node extends Pick<CourseNode, 'node_type' | 'status'>>(outline: Node[]) {
  const lessons = outline.filter(isLesson);
  const open = lessons.filter(({ status }) => status !== 'completed');
  return open.length ? open : lessons;
}

/** The weeks of a plan, with the lessons of a course spread over them; what time is left goes over those that came before. */
export function makePlan({ title, weeks, mastery, lessons }: Wish): Week[] {
  // Whoever wants to master more takes longer for each task.
  const est_minutes = Math.round((20 + mastery / 4) / 5) * 5;
  // At least one a week, so that there is time to go over them.
  const pace = Math.max(1, lessons.length / (FOR_NEWS * weeks));
  const learntBy = (week: number) => Math.min(lessons.length, Math.ceil(week * pace));
  return Array.from({ length: weeks }, (_, week) => {
    const { name, steps } = STAGES[Math.floor((week * STAGES.length) / weeks)] ?? { name: '', steps: [] };
    const studied = lessons.slice(learntBy(week), learntBy(week + 1)).map((lesson) => ({
      title: `学习「${lesson.title}」`,
      description: '读完这一节，再做一遍配套练习。',
      node_id: lesson.id,
      course_id: lesson.course_id,
    }));
    const known = lessons.slice(0, learntBy(week + 1));
    const reviews = Array.from({ length: Math.max(0, FEWEST - studied.length) }, (_, place) => {
      const lesson = known[(week * FEWEST + place) % known.length];
      const step = steps[(week + place) % steps.length];
      return {
        title: lesson ? `复习「${lesson.title}」：${step}` : `${title}：${step}`,
        description: `第 ${week + 1} 周，${name}。`,
        node_id: lesson?.id ?? null,
        course_id: lesson?.course_id ?? null,
      };
    });
    const ending = {
      title: REVIEW,
      description: '重做错题，复习忘掉的闪卡。',
      node_id: null,
      course_id: null,
    };
    const tasks = [...studied, ...reviews, ending].map((task, order_no, all) => ({
      ...task,
      est_minutes,
      suggested_count: 1,
      order_no,
      day_no: 1 + Math.floor((order_no * WORKDAYS) / all.length),
    }));
    const goal = `目标掌握 ${mastery}%`;
    const description = lessons.length || week ? goal : `${goal}。${HAS_NO_LESSONS}`;
    return { phases: [{ title: `${name} · 第 ${week + 1} 周`, description }], tasks };
  });
}
