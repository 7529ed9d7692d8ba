import type { QuestionBankQaContext } from '@/lib/question-bank/qa-payload';
import { call, rows } from './call';
import { list, record } from './complete';
import { LONG_TIMEOUT } from './http';

/** Work of the server's that takes a while; its times are Unix seconds. */
export type GenerateTask = {
  task_id: string;
  /** What is made: "quiz", "flashcard", "course", … */
  task_type: string;
  status: 'pending' | 'running' | 'completed' | 'failed' | 'cancelled';
  title?: string | null;
  progress_text?: string | null;
  item_count?: number | null;
  /** The result. */
  content_id?: number | null;
  /** The result was deleted since. */
  is_deleted?: boolean;
  /** The step that it became, where it was made of a lesson. */
  node_item_id?: number | null;
  error?: string | null;
  /** What there is to know of the result, as how much of a file was left out. */
  remark?: string | null;
  /** What the learner is told of its end, among their notices. */
  notification_id?: number | null;
  /** What it was started with; a course tells its progress here too. */
  params?: Record<string, unknown> | null;
  created_at?: number | null;
  completed_at?: number | null;
};
type NewTask = { task_id: string; message?: string | null };

/** What it is made from and by whom, and where the result goes. */
export type Source = {
  source_content_id?: number;
  title?: string;
  folder_id?: number | null;
  /** Of a PDF. */
  page_start?: number | null;
  page_end?: number | null;
  /** The lesson that the result belongs to. */
  node_id?: number | null;
  /** The model that was chosen: null is the server's own choice, and without one it asks whoever was chosen last. */
  provider?: string | null;
  model?: string | null;
};
type Quiz = { quiz_type?: string; count?: number; difficulty?: string };
type Flashcards = { card_type?: string; count?: number };
type Cloze = { cloze_type?: string; count?: number };
type Mindmap = { depth?: number; mindmap_style?: string };
type Slides = {
  slide_count?: number;
  theme?: string;
  style_hint?: string | null;
  freestyle?: boolean | null;
};
type SlidesVideo = { source_content_id?: number; voice?: string; theme?: string; node_id?: number };
type KnowledgeImage = {
  prompt: string;
  aspect_ratio?: string;
  title?: string;
  provider?: string;
  model_id?: string;
};

export type QaExplainRequest = {
  title?: string;
  source: 'question_bank' | 'ai_tab';
  context_text?: string;
  user_question?: string;
  image_urls?: string[];
  question_bank_context?: QuestionBankQaContext;
};
export type QaExplainHistoryItem = {
  content_id: number;
  title?: string | null;
  source_label?: string | null;
  question_stem_preview?: string | null;
  context_text_preview?: string | null;
  question_category_label?: string | null;
  user_question_preview?: string | null;
  updated_at?: string | null;
};
type QaExplained = Pick<QaExplainHistoryItem, 'content_id' | 'title' | 'updated_at'>;
type HistoryFilter = {
  source?: 'all' | QaExplainRequest['source'];
  q?: string;
  folder_id?: number;
  cursor?: string;
  limit?: number;
};

export type ImageChannel = {
  id: string;
  name: string;
  available: boolean;
  provider?: string;
  model_id?: string;
};
export type TtsVoice = { id: string; label: string };

export const generationApi = {
  generateQuizAsync: call('POST /study/generate/quiz/async', {
    defaults: { quiz_type: 'single', count: 10, difficulty: 'medium' },
  })<NewTask, Source & Quiz>,
  generateFlashcardAsync: call('POST /study/generate/flashcard/async', {
    defaults: { card_type: 'keypoint', count: 15 },
  })<NewTask, Source & Flashcards>,
  generateClozeAsync: call('POST /study/generate/cloze/async', {
    defaults: { cloze_type: 'keyword', count: 10 },
  })<NewTask, Source & Cloze>,
  generateMindmapAsync: call('POST /study/generate/mindmap/async', { defaults: { depth: 3 } })<
    NewTask,
    Source & Mindmap
  >,
  generateSectionSummaryAsync: call('POST /study/generate/section-summary/async')<NewTask, Source>,
  generateStudyOutlineAsync: call('POST /study/generate/study-outline/async')<NewTask, Source>,
  generateQuestionStudyAsync: call('POST /study/generate/question-study/async', { defaults: { count: 6 } })<
    NewTask,
    Source & { count?: number }
  >,
  generateSlidesAsync: call('POST /study/generate/slides/async', {
    defaults: { slide_count: 8, freestyle: false },
  })<NewTask, Source & Slides>,
  generateSlidesVideoAsync: call('POST /study/generate/slides-video/async', {
    defaults: { voice: 'Cherry' },
  })<NewTask, SlidesVideo>,
  generateKnowledgeImageAsync: call('POST /study/generate/knowledge-image/async')<NewTask, KnowledgeImage>,
  generateQaExplainAsync: call('POST /study/generate/qa-explain/async', { timeout: LONG_TIMEOUT })<
    NewTask,
    QaExplainRequest
  >,

  generateQuiz: call('POST /study/generate/quiz')<unknown, Source & Quiz>,
  generateFlashcard: call('POST /study/generate/flashcard')<unknown, Source & Flashcards>,
  generateCloze: call('POST /study/generate/cloze')<unknown, Source & Cloze>,
  generateMindmap: call('POST /study/generate/mindmap')<unknown, Source & Mindmap>,
  generateKnowledgeImage: call('POST /study/generate/knowledge-image', { timeout: LONG_TIMEOUT })<
    unknown,
    KnowledgeImage
  >,

  getGenerateTaskStatus: call('GET /study/generate/tasks/{task}')<GenerateTask>,
  /** Several statuses are joined by commas. */
  listGenerateTasks: call('GET /study/generate/tasks', {
    answer: record<{ tasks: GenerateTask[] }>({ tasks: list() }),
  })<{ tasks: GenerateTask[] }, { task_type?: string; status?: string; limit?: number }>,
  cancelGenerateTask: call('POST /study/generate/tasks/{task}/cancel')<{
    success: boolean;
    message?: string;
  }>,

  listTtsVoices: call('GET /study/generate/tts/voices')<TtsVoice[]>,
  getImageChannels: call('GET /study/generate/image-channels', {
    answer: record<{ channels: ImageChannel[] }>({ channels: list() }),
  })<{ channels: ImageChannel[] }>,
  /** Makes another picture of one that was uploaded, as the prompt says. */
  photoCutout: call('POST /study/tools/photo-cutout', { timeout: 180_000 })<
    { success: boolean; image_url?: string | null; error?: string | null },
    { image_url: string; prompt: string }
  >,
  listQaExplainByQuestionItem: call('GET /study/generate/qa-explain/by-question-item/{item_id}', {
    answer: rows<QaExplained>(),
  })<{ items: QaExplained[] }>,
  listQaExplainHistory: call('GET /study/generate/qa-explain/history', {
    answer: rows<QaExplainHistoryItem>(),
    all: { source: 'all' },
  })<{ items: QaExplainHistoryItem[]; next_cursor?: string | null }, HistoryFilter>,
};
