import { getJoinedAgents } from '@/lib/api/agents';
import { getUserInfo } from '@/lib/api/session';
import { chatWith } from '@/lib/chat/opening';
import { newSessionId } from '@/lib/chat/sessions';
import { front } from '@/lib/front';
import { openPath } from '@/lib/navigation';
import {
  RESOURCE_FINDER_PROMPT_CHAT,
  type ScheduleWishes,
  STUDY_PLANNER_PROMPT_CHAT,
  twoWeeksPrompt,
} from './prompts';

type Task = {
  /** Begins the ids of its conversations, by which the history finds them again. */
  prefix: string;
  contextType: string;
  /** The assistant made for it; the default one stands in where the learner hasn't joined that. */
  slug?: string;
  title?: string;
  emoji: string;
};

const home: Task = { prefix: 'home', contextType: 'home_assistant', emoji: '🤖' };
const studyPlanner: Task = {
  prefix: 'study',
  contextType: 'study_planner',
  slug: 'study_planner_assistant',
  title: '学习规划助手',
  emoji: '🧭',
};
const schedulePlanner: Task = {
  prefix: 'schedule',
  contextType: 'schedule_planner',
  slug: 'schedule_assistant',
  title: 'AI 排课助手',
  emoji: '📅',
};
const resourceFinder: Task = {
  prefix: 'rfinder',
  contextType: 'resource_finder',
  slug: 'resource_finder_assistant',
  title: '找资料',
  emoji: '📚',
};

async function agentFor({ slug }: Task) {
  const agents = await getJoinedAgents.quietly();
  return (
    agents.find(({ agent }) => slug && agent.slug === slug) ??
    agents.find(({ is_default }) => is_default) ??
    agents[0]
  );
}

/** Every launch begins a conversation of its own, with the prompt waiting in its input. */
async function openChat(task: Task, autoPrompt?: string, courseId?: number) {
  const screen = front.get();
  const [user, joined] = await Promise.all([getUserInfo(), agentFor(task)]);
  // Who didn't wait for it is elsewhere by now.
  if (front.get() !== screen) return;
  if (!joined && task === home) return openPath('/agent-list');
  const speaker = {
    id: joined?.id ?? 0,
    effective_name: joined?.effective_name?.trim() ? joined.effective_name : task.title,
    agent: { ...joined?.agent, emoji: joined?.agent.emoji || task.emoji },
  };
  openPath('/agent-chat/[joinId]', {
    ...chatWith(speaker, newSessionId(task.prefix, user?.id)),
    contextType: task.contextType,
    autoPrompt,
    courseId: courseId || undefined,
  });
}

type Prompt = { autoPrompt?: string };

export const openHomeAssistantWithPrompt = ({ autoPrompt }: Prompt = {}) =>
  openChat(home, autoPrompt || undefined);
export const openStudyPlanner = ({ autoPrompt = STUDY_PLANNER_PROMPT_CHAT }: Prompt = {}) =>
  openChat(studyPlanner, autoPrompt);
export const openSchedulePlanner = ({
  autoPrompt,
  courseId,
  ...wishes
}: Prompt & ScheduleWishes & { courseId?: number } = {}) =>
  openChat(schedulePlanner, autoPrompt || twoWeeksPrompt(wishes), courseId);
export const openResourceFinderAssistant = ({ autoPrompt }: Prompt = {}) =>
  openChat(resourceFinder, autoPrompt?.trim() || RESOURCE_FINDER_PROMPT_CHAT);

export const openStudyPlanBoard = () => openPath('/study-plan-board');
export const openStudyPlanMarket = () => openPath('/plan-market');
