import type { UploadLimitsConfig } from '@/lib/upload-limits/rules';
import { call, orElse } from './call';
import { byName, list, record, text } from './complete';
import { download } from './download';
import { LONG_TIMEOUT } from './http';
import { upload } from './upload';

export type ContentItem = {
  id: number;
  title?: string | null;
  description?: string | null;
  content_format?: string | null;
  /** "pdf" and "upload" came from the learner, "ai_generate" was made here. */
  source_type?: string | null;
  /** null at the root of the library. */
  folder_id?: number | null;
  /** What it was made from. */
  source_content_id?: number | null;
  file_url?: string | null;
  thumbnail_url?: string | null;
  original_filename?: string | null;
  mime_type?: string | null;
  file_size?: number | null;
  /** Size and date as the server writes them out. */
  formatted_size?: string | null;
  formatted_date?: string | null;
  created_at?: string | null;
  icon?: string | null;
  text_content?: string | null;
  extracted_text?: string | null;
  /** One picture for each page, in order. */
  pages_images?: string[] | null;
  /** Why nothing can be made of it, in words for the learner. */
  unreadable?: string | null;
  derived_content_count?: number | null;
  /** The channel in which its owner has published it. */
  published_in?: string | null;
  /** False where it belongs to somebody else, as what a course gives that the learner has joined. */
  can_edit?: boolean;
};

export type StudyFolder = {
  id: number;
  title: string;
  description?: string | null;
  /** "normal", or what it was made for, such as "upload_set". */
  sub_type?: string | null;
  parent_id?: number | null;
  icon?: string | null;
  icon_bg?: string | null;
  is_pinned?: boolean;
  is_public?: boolean;
  /** Whoever has a poster of it can open it, public or not. */
  is_handed_on?: boolean;
  share_token?: string | null;
  fork_count?: number;
  contents_count?: number;
  children_count?: number;
  created_at?: string | null;
  formatted_date?: string | null;
};
type FolderFilter = {
  parent_id?: number;
  sub_type?: string;
  /** Also folders within folders. */
  all?: boolean;
};
type NewFolder = { title: string } & Partial<
  Pick<StudyFolder, 'description' | 'parent_id' | 'icon' | 'icon_bg' | 'sub_type'>
>;
type FolderChanges = Partial<Pick<StudyFolder, 'title' | 'description' | 'icon' | 'icon_bg' | 'is_pinned'>>;

export type SharedFolderPreview = {
  folder: { title: string; description?: string | null; fork_count?: number };
  author?: { nickname?: string | null } | null;
  children: { id: number; title: string; contents_count?: number; children_count?: number }[];
  contents: {
    id: number;
    title: string;
    description?: string | null;
    content_type?: string | null;
    cover?: string | null;
    /** Opens before the folder is claimed. */
    unlocked: boolean;
  }[];
  contents_count?: number;
  children_count?: number;
  preview_unlocked_count?: number | null;
  /** The learner has it already. */
  is_claimed?: boolean;
};

/** A preview of one content. Its `kind` says which of the lists are filled. */
export type SharedContentPreview = {
  kind: 'document' | 'flashcard' | 'cloze' | 'quiz' | 'video' | 'media' | 'other';
  content: Partial<ContentItem>;
  attachments: { title?: string | null; url?: string | null }[];
  groups: { id: number; title: string; question_count?: number }[];
  total_count?: number;
  cards: { id: number; front: string; back: string }[];
  items: { id: number; cloze_text: string; answers: string[] }[];
  question_count?: number;
  preview_note?: string | null;
};

export type Slide = {
  id: string;
  layout: 'cover' | 'bullets' | 'two-column' | 'quote' | 'summary' | 'custom';
  title?: string;
  subtitle?: string;
  bullets?: string[];
  left?: string[];
  right?: string[];
  quote?: string;
  cite?: string;
  /** The body of a custom slide, and the rules for it. */
  html?: string;
  css?: string;
  notes?: string;
  /** Takes the place of the theme's accent: "#RRGGBB". */
  accent?: string;
};
export type SlidesDeck = { version: 1; theme: string; slides: Slide[] };

type ContentFilter = {
  folder_id?: number;
  content_format?: string;
  source_type?: string;
  root_only?: boolean;
  limit?: number;
  offset?: number;
};
type FromUrl = {
  file_url: string;
  filename: string;
  file_size: number;
  content_type: string;
  title?: string;
  folder_id?: number | null;
};
type Placed = { title?: string | null; folder_id?: number | null };
type ContentChanges = Partial<Pick<ContentItem, 'title' | 'description' | 'text_content' | 'folder_id'>>;

type ComingSoon = { coming_soon?: boolean; message?: string };
export type AiCreateQuickConfig = {
  visible_keys?: string[];
  /** By tab. */
  tab_upload_formats?: Record<string, string[]>;
  tab_coming_soon?: Record<string, ComingSoon>;
  knowledge_image_example_prompt?: string;
};

const sharedFolder = record<SharedFolderPreview>({ folder: record({}), children: list(), contents: list() });
const sharedContent = record<SharedContentPreview>({
  content: record({}),
  attachments: list(),
  groups: list(),
  cards: list(),
  items: list(record<SharedContentPreview['items'][number]>({ answers: list() })),
});

const quickConfig = record<AiCreateQuickConfig>({
  tab_coming_soon: byName(record<ComingSoon>({ message: text })),
  knowledge_image_example_prompt: text,
});

/** Deleted things lie in the recycle bin, unless they go for good. */
const toBin = { defaults: { permanent: false } };

export const libraryApi = {
  listFolders: call('GET /study/folders')<StudyFolder[], FolderFilter>,
  createFolder: call('POST /study/folders')<StudyFolder, NewFolder>,
  getFolder: call('GET /study/folders/{folder_id}')<StudyFolder>,
  updateFolder: call('PUT /study/folders/{folder_id}', { inQuery: true })<StudyFolder, FolderChanges>,
  deleteFolder: call('DELETE /study/folders/{folder_id}', toBin)<unknown, { permanent?: boolean }>,
  publishFolderShare: call('POST /study/folders/{folder_id}/share')<unknown>,
  setFolderDiscoverVisibility: call('POST /study/folders/{folder_id}/discover-visibility')<
    StudyFolder,
    { is_public: boolean }
  >,

  listContents: call('GET /study/contents')<ContentItem[], ContentFilter>,
  /** `node_id` names the lesson from which the content is opened. */
  getContent: call('GET /study/contents/{content_id}')<ContentItem, { node_id?: number }>,
  createContentFromUrl: call('POST /study/contents/from-url')<ContentItem, FromUrl>,
  updateContent: call('PUT /study/contents/{content_id}', { inQuery: true, timeout: LONG_TIMEOUT })<
    unknown,
    ContentChanges
  >,
  deleteContent: call('DELETE /study/contents/{content_id}', toBin)<unknown, { permanent?: boolean }>,
  updateSlidesDeck: call('PUT /study/contents/{content_id}/slides')<unknown, SlidesDeck>,
  getDerivedContents: orElse(
    'getDerivedContents',
    [],
    call('GET /study/contents/{content_id}/derived')<ContentItem[]>,
  ),
  importMindmapFile: upload('POST /study/contents/import-mindmap-file', '导入失败：HTTP ')<
    ContentItem,
    Placed
  >,

  getSharedFolderPreview: call('GET /study/folders/by-share-token/{token}', {
    answer: sharedFolder,
  })<SharedFolderPreview>,
  getSharedContentPreview: call('GET /study/folders/by-share-token/{token}/contents/{content_id}/preview', {
    answer: sharedContent,
  })<SharedContentPreview>,
  /** Says whether it was there before; a server may leave that out. */
  forkFolderByShareToken: call('POST /study/folders/by-share-token/{token}/fork')<{
    is_new?: boolean;
  } | null>,

  getAiCreateQuickConfig: call('GET /study/ai-create-quick-config', {
    answer: quickConfig,
  })<AiCreateQuickConfig>,
  getUploadLimitsConfig: call('GET /study/upload-limits-config')<UploadLimitsConfig>,
};

export const uploadContentFile = upload('POST /study/contents/upload')<ContentItem, Placed>;
/** A deck, a mind map or a text as a file. */
export const downloadContentExport = download('GET /study/contents/{content_id}/export', 'content.{format}')<{
  format: string;
}>;
