import type { LlmModelOption } from '@/lib/api/agents';
import type { Context } from '../context';

/** No model is asked here, so the one to choose says what it is. */
const MODELS = [{ provider: 'quorvel', model_id: 'by-rule', display_name: '翎学本地生成', is_default: true }];

export function agentRoutes({ route }: Context) {
  route.open('GET /agent/models')<LlmModelOption[]>(() => MODELS);
}
