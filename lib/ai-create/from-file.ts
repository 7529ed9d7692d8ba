import { type AttachmentUploadResult, agentApi } from '@/lib/api/agents';
import { ApiError } from '@/lib/api/error';
import type { ContentItem } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { startCourse } from '@/lib/generation/from-document';
import type { GenerateOptions } from '@/lib/generation/options';
import { SELECTIONS, unfitFor } from '@/lib/library/source-selection';
import { isPickedFileAllowedByUploadTokens } from '@/lib/library/upload-tokens';
import { logger } from '@/lib/logger';
import { percent } from '@/lib/percent';
import { forgetWithPerson } from '@/lib/person';
import { alert, alertError } from '@/lib/platform/dialog';
import { pickDocumentForAiCreate } from '@/lib/platform/document-picker';
import type { LocalFile } from '@/lib/platform/form-file';
import { createStore } from '@/lib/store';
import { precheckUploadFile, toldByLimits } from '@/lib/upload-limits/refusal';
import { buildMimeTypesFromTokens, uploadSupportText } from './upload-formats';
import { UPLOAD_TABS, type UploadTab } from './upload-tabs';

type Way = { tab: UploadTab; progress: string };

/** Files on their way to becoming something, by the tab that each was picked on. */
export const underWay = createStore<readonly Way[]>([]);

/** An uploaded document, for which the learner is asked what to make of it. */
export type Prepared = {
  tab: UploadTab;
  content: ContentItem;
  name: string;
  /** What was chosen in a try that failed. */
  given?: GenerateOptions;
  isStarting?: boolean;
  /** The phone's file that was uploaded for it. */
  file?: LocalFile;
  /** Tells it from the same document picked a second time. */
  number: number;
};
let count = 0;
export const prepared = createStore<readonly Prepared[]>([]);

/** Uploaded documents of which nothing was made. The same file, picked again, replaces the first upload. */
let givenUp: Prepared[] = [];
export function giveUp(document: Prepared) {
  prepared.set(prepared.get().filter((other) => other !== document));
  if (document.file) givenUp.push(document);
}
function broughtBefore({ name, size }: LocalFile) {
  const before = givenUp.find(({ file }) => file?.name === name && file.size === size);
  givenUp = givenUp.filter((one) => one !== before);
  return before;
}

forgetWithPerson(() => {
  underWay.set([]);
  prepared.set([]);
  givenUp = [];
});

type Steps = {
  /** Tells what comes next, and goes on only while the learner who began is here. */
  next: (progress: string) => void;
  /** How far the present step is. */
  tell: (progress: string) => void;
};

/** Takes a file through its steps. Others may be on their way beside it. */
async function follow(tab: UploadTab, work: (steps: Steps) => Promise<unknown>) {
  let way: Way = { tab, progress: '' };
  underWay.set([...underWay.get(), way]);
  const isFollowed = () => underWay.get().includes(way);
  function tell(progress: string) {
    const before = way;
    if (isFollowed()) way = { tab, progress };
    underWay.set(underWay.get().map((one) => (one === before ? way : one)));
  }
  function next(progress: string) {
    if (!isFollowed()) throw new Error('Somebody else has signed in.');
    tell(progress);
  }
  try {
    await work({ next, tell });
  } catch (error) {
    const isTold = !isFollowed() || (error instanceof ApiError && toldByLimits(error.fields));
    if (!isTold) alertError('处理失败', error, '网络错误，请稍后重试');
  }
  underWay.set(underWay.get().filter((one) => one !== way));
}

/** The name without its ending: "高数.上.pdf" gives "高数.上", and "第 1.2 节" stays. */
export const baseTitleFromFilename = (name: string) => name.replace(/(.)\.(?=\w*[a-z])\w{1,8}$/i, '$1');

/** Has a file of the phone picked, and makes something of it. */
export async function pickPhoneFile(tab: UploadTab, tokens: string[]) {
  const supported = `当前 Tab 支持：${uploadSupportText(tokens)}`;
  try {
    const file = await pickDocumentForAiCreate(buildMimeTypesFromTokens(tokens));
    if (!file) return;
    if (!isPickedFileAllowedByUploadTokens(file.name, file.type, tokens)) alert('不支持的格式', supported);
    else if (await precheckUploadFile(file.name, file.type, file.size)) await uploadAndGenerate(tab, file);
  } catch (error) {
    logger.error('从手机文件选择失败', error);
    alert('错误', '选择文件失败，请重试或换用相册/拍照');
  }
}

const uploadAndGenerate = (tab: UploadTab, file: LocalFile) =>
  follow(tab, async ({ next, tell }) => {
    next('正在上传文件...');
    const sent = await agentApi.uploadAttachment(file, (done, total) =>
      tell(`正在上传文件... ${percent(done, total)}%`),
    );
    if (!sent.success) return toldByLimits(sent, file.size) || alert('上传失败', sent.error || '未知错误');
    next('正在创建资料文件夹...');
    const title = baseTitleFromFilename(file.name);
    const before = broughtBefore(file);
    const kept = await keep(file.name, title, sent, tab, before);
    const isPicture = kept.content_format === 'image';
    next(
      isPicture ? '正在识别图片里的文字...' : tab === 'course' ? '正在读取文件...' : '正在加载页码预览...',
    );
    const content = await withPages(kept);
    const given = before?.tab === tab ? before.given : undefined;
    if (!content.unreadable) return make({ tab, content, name: title, file, given }, next);
    if (kept.folder_id) await removeFolder(kept.folder_id);
    alert('无法读取', content.unreadable);
  });

/** Adds the pictures of the pages. Without them, pages can still be chosen by number. */
const withPages = (content: ContentItem) =>
  studyApi.getContent({ content_id: content.id }).catch(() => content);

const removeFolder = (folder_id: number) =>
  studyApi.deleteFolder({ folder_id, permanent: true }).catch(() => {});

/**
 * Puts an uploaded file into the library, in a new folder that is removed when this fails. A file that was uploaded
 * before is replaced where it lies.
 */
async function keep(
  filename: string,
  title: string,
  { cos_url, size = 0, content_type }: Extract<AttachmentUploadResult, { success: true }>,
  tab: UploadTab,
  before?: Prepared,
) {
  const file = { file_url: cos_url, filename, file_size: size, content_type };
  const earlier = before && (await studyApi.getContent({ content_id: before.content.id }).catch(() => null));
  if (earlier?.folder_id) {
    const kept = await studyApi.createContentFromUrl({ ...file, title, folder_id: earlier.folder_id });
    await studyApi.deleteContent({ content_id: earlier.id }).catch(() => {});
    return kept;
  }
  const folder = await studyApi.createFolder({
    title,
    description: `由 ${UPLOAD_TABS[tab].label} 自动创建的资料文件夹`,
    icon: '📁',
    icon_bg: 'bg-blue-100',
    sub_type: 'upload_set',
  });
  try {
    return await studyApi.createContentFromUrl({ ...file, title, folder_id: folder.id });
  } catch (error) {
    await removeFolder(folder.id);
    throw error;
  }
}

/** Makes something of a document of the library, as whoever picked it there wished. */
export const makeFromMyFile = (tab: UploadTab, content_id: number, title: string) =>
  follow(tab, async ({ next }) => {
    next('正在读取我的文件...');
    const content = await studyApi.getContent({ content_id });
    const unfit = unfitFor(SELECTIONS[UPLOAD_TABS[tab].selectMode], content);
    if (unfit) return alert(...unfit);
    const name = baseTitleFromFilename(content.title || title || '未命名资料');
    await make({ tab, content, name }, next);
  });

/**
 * Begins a course at once. For cards and questions, and where a course can't begin, the learner is asked for options
 * first.
 */
async function make(document: Omit<Prepared, 'number'>, next: Steps['next']) {
  const { tab, content, name, given } = document;
  if (tab === 'course') {
    next('正在创建生成任务...');
    if (await startCourse(content, given?.title.trim() || name)) return;
  }
  next('正在准备生成选项...');
  prepared.set([...prepared.get(), { ...document, number: ++count }]);
}

/** Begins what was chosen for a document. Where that fails, the learner is asked again. */
export async function makePrepared(
  document: Prepared,
  given: GenerateOptions,
  begin: () => Promise<string | null>,
) {
  // Its sheet closes in either case.
  givenUp = givenUp.filter((one) => one !== document);
  const starting = { ...document, given, isStarting: true };
  prepared.set([...prepared.get(), starting]);
  const hasBegun = await begin();
  const again = hasBegun ? [] : [{ ...starting, isStarting: false, number: ++count }];
  prepared.set(prepared.get().flatMap((one) => (one === starting ? again : one)));
}
