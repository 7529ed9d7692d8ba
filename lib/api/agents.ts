/*
 * Talks to the server about assistants: which ones the learner has joined, their models, tools and
 * plugins, files for a chat, and the chat itself. Lists are unwrapped from their envelope and have
 * an empty fallback, so screens can draw them without a check. An upload first asks for a place
 * and then puts the bytes there, and its failures come back as values. A chat is a stream whose
 * events are passed on while the final answer is gathered beside them.
 */
import { logger } from '@/lib/logger';
import { bodyOf, type LocalFile } from '@/lib/platform/form-file';
import { call, orElse, pick, rows, worked } from './call';
import { record } from './complete';
import { ApiError, SIGN_IN_AGAIN } from './error';
import { listen } from './events';
import { loadable } from './loadable';
import { type Progress, send, upload } from './upload';

type List<Item> = { items?: Item[] };

/** Tool key to on or off; `strict` keeps an assistant to the tools that are on. */
export type ToolsConfig = { strict?: boolean } & Record<string, boolean | undefined>;

/** An assistant that the learner has taken up; `id` is the join's own. */
export type JoinedAgent = {
  id: number;
  /**
   * The assistant itself, which `joinAgent` posts. `updateJoinedAgentConfig` has a `join_id` in
   * its path instead, so the two numbers must not be swapped.
   */
  agent_id: number;
  /** The companion that everybody has. */
  is_default?: boolean;
  effective_name?: string;
  agent: {
    name?: string;
    slug?: string;
    description?: string | null;
    welcome_message?: string | null;
    emoji?: string | null;
    avatar_url?: string | null;
    tools_config?: ToolsConfig | null;
  };
  /** Empty for the server's own choice of a model. */
  profile?: { preferred_model?: string | null } | null;
  /** The learner's settings, laid over the assistant's own. */
  personal_config?: { tools_config?: ToolsConfig | null } | null;
  last_message?: string | null;
  /** The conversation in which that was said. */
  last_session_id?: string | null;
  last_message_at?: string | null;
  unread_count?: number;
  /** The conversations that wait to be read. */
  unread_sessions?: string[];
};
export type AgentTemplate = { id: number; name?: string; is_template?: boolean; is_active?: boolean };
export type LlmModelOption = {
  provider: string;
  model_id: string;
  display_name: string;
  is_default?: boolean;
  /** The learner has chosen it before, and it holds until they choose another. */
  is_chosen?: boolean;
};
/** A tool that assistants can use; on, unless it says otherwise. */
export type ToolCatalogEntry = { key: string; label?: string; group?: string; default_enabled?: boolean };
export type AgentPluginRow = {
  id: number;
  plugin_id: number;
  is_enabled?: boolean;
  plugin?: { name?: string };
};

/**
 * Gives a row without its assistant an empty one, so `agent.name` can be read without a check on
 * `agent`. The list and the answer to an update both pass through it and have the same shape.
 */
const joinedAgent = record<JoinedAgent>({ agent: record({}) });
export const getJoinedAgents = orElse(
  'getJoinedAgents',
  [],
  pick(
    'items',
    [],
    call('GET /agent/settings/joined', { answer: rows(joinedAgent) })<{ items: JoinedAgent[] }>,
  ),
);
const agentSettings = pick(
  'items',
  [],
  call('GET /agent/settings')<List<AgentTemplate>, { include_templates: boolean }>,
);
/**
 * Asks for templates too, then keeps a row that is a template or active: an inactive template
 * stays, while an inactive assistant that is no template goes. The added word in the load's name
 * sets this filtered list apart from the plain one.
 */
export const getAgentTemplates = orElse(
  'getAgentTemplates',
  [],
  loadable(`${agentSettings.loads} templates`, async () =>
    (await agentSettings({ include_templates: true })).filter(
      ({ is_template, is_active }) => is_template || is_active,
    ),
  ),
);
export const joinAgent = call('POST /agent/settings/join')<unknown, { agent_id: number }>;
export const updateJoinedAgentConfig = orElse(
  'updateJoinedAgentConfig',
  null,
  call('PUT /agent/settings/joined/{join_id}', { answer: joinedAgent })<
    JoinedAgent,
    { personal_config?: JoinedAgent['personal_config']; preferred_model?: string }
  >,
);
/**
 * Without a category, only models for text are asked for.
 */
export const getAgentLlmModels = orElse(
  'getAgentLlmModels',
  [],
  call('GET /agent/models', { defaults: { category: 'text' } })<LlmModelOption[], { category?: string }>,
);
export const getToolsCatalog = orElse(
  'getToolsCatalog',
  [],
  pick('tools', [], call('GET /agent/settings/tools/catalog')<{ tools?: ToolCatalogEntry[] }>),
);

export const getAvailablePlugins = orElse(
  'getAvailablePlugins',
  [],
  pick('items', [], call('GET /agent/plugins')<List<{ id: number; name?: string }>, { category?: string }>),
);
export const getAgentPlugins = orElse(
  'getAgentPlugins',
  [],
  pick('items', [], call('GET /agent/{agent_id}/plugins')<List<AgentPluginRow>>),
);
export const installPlugin = worked(
  'installPlugin',
  call('POST /agent/{agent_id}/plugins/{plugin_id}/install'),
);
export const uninstallPlugin = worked(
  'uninstallPlugin',
  call('DELETE /agent/{agent_id}/plugins/{plugin_id}'),
);

/**
 * `success` tells the two shapes apart, so `cos_url` can be read only after it was checked.
 */
export type AttachmentUploadResult =
  | { success: true; cos_key: string; cos_url: string; content_type: string; size?: number }
  | {
      success: false;
      error: string;
      /** Where a limit refused it. */
      error_code?: string;
      limit_bytes?: number;
      current_bytes?: number;
    };
/**
 * Every field is optional because a refusal has the same type; `toStorage` checks those it needs
 * before it sends anything.
 */
export type UploadPlace = {
  success?: boolean;
  error?: string;
  upload_url?: string;
  /** Where the file can be read afterwards. */
  download_url?: string;
  cos_key?: string;
  content_type?: string;
};
export type ChatAttachment = {
  filename: string;
  cos_key: string;
  cos_url: string;
  content_type?: string;
  size?: number;
  source?: string;
};
export type AgentStreamEvent = { type: string; data?: Record<string, unknown>; timestamp?: unknown };

const presign = call('POST /agent/attachments/presign', { user: 'body', refusal: SIGN_IN_AGAIN })<
  UploadPlace,
  { filename: string; content_type: string; file_size?: number }
>;

/**
 * Gets an upload address from the server, then sends the file straight to storage. The two
 * addresses differ: `upload_url` takes the bytes, and `download_url` is what the result carries as
 * `cos_url`.
 */
async function toStorage(file: LocalFile, onProgress?: Progress): Promise<AttachmentUploadResult> {
  const place = await presign({ filename: file.name, content_type: file.type, file_size: file.size });
  const { success, upload_url: url, download_url: cos_url, cos_key } = place;
  // A reply can arrive without an HTTP error and still refuse, hence the status 200 here. The
  // whole reply goes along with the error, so that `failedUpload` can pass on the code and sizes
  // of a limit.
  if (!success || !url || !cos_url || !cos_key)
    throw new ApiError(place.error || '获取上传地址失败', 200, place);
  // The type named with the address wins over the phone's, because a signed address may hold only
  // for that type. The header and the result must agree on it. Where neither names one, the header
  // says plain bytes and the result stays without a type.
  const content_type = place.content_type || file.type;
  const headers = { 'Content-Type': content_type || 'application/octet-stream' };
  const { status, text } = await send({ method: 'PUT', url, headers, body: await bodyOf(file), onProgress });
  // Storage answers with a bare status, which has to be checked by hand: 204 passes, 403 becomes
  // an error.
  if (status < 200 || status > 299) throw new ApiError(`直传对象存储失败: ${status}`, status);
  // A file of unknown size, or of size 0, takes the number that the reply's text holds: "2048"
  // gives 2048. Empty text gives 0 and other words give NaN, and both end as undefined.
  return { success: true, cos_key, cos_url, content_type, size: file.size || Number(text) || undefined };
}

const sendChatFile = upload('POST /agent/attachments/upload')<AttachmentUploadResult, { user_id: number }>;
/**
 * The order of the spread matters. Fields from the server may replace the message, but `success:
 * false` comes last: a reply that said `success: true` and lacked its address would otherwise pass
 * for an upload that worked.
 */
function failedUpload(error: Error): AttachmentUploadResult {
  logger.error('上传失败', error);
  const fields = error instanceof ApiError ? error.fields : {};
  return { error: error.message, ...fields, success: false };
}

export const agentApi = {
  /** Uploads a file to `cos_url`, where the server can read it. A failure is answered, not thrown. */
  uploadAttachment: (file: LocalFile, onProgress?: Progress) =>
    toStorage(file, onProgress).catch(failedUpload),
  uploadChatFile: (...sent: Parameters<typeof sendChatFile>) => sendChatFile(...sent).catch(failedUpload),
  // Sends a message and follows the reply. Unlike pieces that are joined, each text here replaces
  // the one before it, so `answer` is the latest full text and not a sum.
  chatStream(
    params: { message: string; session_id: string; attachments?: ChatAttachment[]; mode?: string },
    on: {
      onEvent?: (event: AgentStreamEvent) => void;
      onDone?: (answer: string) => void;
      onError?: (message: string) => void;
    },
  ) {
    let answer = '';
    return listen<AgentStreamEvent>(
      'POST /agent/chat/stream',
      { ...params, enable_decomposition: true },
      { user: 'body', refusal: SIGN_IN_AGAIN },
      {
        onEvent(event) {
          // Comes before the checks, so the listener sees an error event, too, before it is
          // thrown.
          on.onEvent?.(event);
          const { type, data = {} } = event;
          // Thrown to `listen` rather than told to `onError` from here.
          if (type === 'error') throw new ApiError(String(data.message || '未知错误'));
          // An empty text keeps what is there: "Hel", then "", leaves "Hel", and a `run_end` with
          // "Hello" then settles it.
          if (type === 'message' || type === 'response') answer = String(data.content || answer);
          if (type === 'run_end') answer = String(data.answer || answer);
        },
        onDone: () => on.onDone?.(answer),
        onError: on.onError,
      },
    );
  },
};
