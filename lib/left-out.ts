import { IS_ANDROID_TEMP } from './build';
import type { Screen } from './screens';

/** What the Android release leaves out: nothing leads to these screens there, and their addresses lead home. */
const LEFT_OUT: Screen[] = [
  '/(tabs)/ai-create',
  '/agent-chat/[joinId]',
  '/agent-history',
  '/agent-list',
  '/chat-settings',
  '/companion-feed',
  '/my/content-requests',
  '/my/platform-request/[id]',
  '/plan-market',
  '/plan-market/[id]',
  '/study-plan-board',
  '/study-plan-board/[id]',
  '/study-plan-board/create',
  '/subscription-detail',
  '/task-history',
  '/tools/feature-requests',
  '/tools/qa-assistant',
  '/tools/qa-assistant/ask',
];
/** "(chat)/agent-list", "(calendar)/plan-market/index" */
export const screenAt = (route: string) => `/${route.replace(/\(.*?\)\/|\/index$/g, '')}`;
export const isLeftOut = (screen: string) => IS_ANDROID_TEMP && LEFT_OUT.some((one) => one === screen);
