/*
 * Reads and changes question banks: their chapters and questions, the learner's wrong answers,
 * stars and notes, and the files that go in and out. Most functions are built in layers when the
 * module loads: `call` names the endpoint, readers made with `record`, `list` and `page` shape the
 * answer, `pick` takes one field out of it, and `orElse` names what to answer on failure.
 * `aboutSome` sits between them where a list of ids may be empty, and answers without a request.
 * Nothing is remembered here between calls.
 */
import { call, EMPTY_PAGE, orElse, type Page, page, pick, worked } from './call';
import { byName, list, type Reading, record, workedOut } from './complete';
import { download } from './download';
import { LONG_TIMEOUT, SHORT_TIMEOUT } from './http';
import { loadable } from './loadable';
import { MOST_IN_ADDRESS } from './path';
import { upload } from './upload';

/** Marks the questions of a bank that matter most. */
export const QUESTION_BANK_KEY_TAG = '重点';

/**
 * Text and picture may each be missing, so show whichever is there.
 */
export type QuestionOption = { label: string; text?: string | null; image_url?: string | null };

/** A question as its bank holds it; stem, explanation and the answer to free text are HTML. */
export type QuestionBankItem = {
  id: number;
  bank_id: number;
  group_id?: number | null;
  question_type: string;
  difficulty?: string | null;
  question: string;
  question_image_url?: string | null;
  options?: QuestionOption[] | null;
  answer?: string | null;
  explanation?: string | null;
  category_label?: string | null;
  tags?: string[] | null;
};

/** What another learner lets everyone read about a question. */
export type PublicQuestionNote = {
  id: number;
  body: string;
  updated_at?: string | null;
  author: { id: number; nickname?: string | null; user_displayid?: string | null };
};

export type QuestionBank = {
  id: number;
  title: string;
  description?: string | null;
  /** An emoji. */
  icon?: string | null;
  category?: string | null;
  category_name?: string | null;
  subcategory_name?: string | null;
  subject?: string | null;
  question_count?: number;
  /** How many learners have practised it. */
  usage_count?: number;
  user_id?: number;
  creator_user_id?: number | null;
  creator_nickname?: string | null;
  creator_avatar?: string | null;
  /** "owner" for whoever made it. */
  viewer_relationship?: string;
  /** The generated quiz in the learner's library whose questions these are. */
  content_id?: number | null;
  /** It is the learner's own, and nobody else practises it. */
  can_delete?: boolean;
  is_public?: boolean;
  created_at?: string;
  /** When it last got more questions. */
  updated_at?: string | null;
};

/** A chapter; its count holds the questions of the chapters below it too. */
export type QuestionBankGroup = {
  id: number;
  parent_id: number | null;
  title: string;
  question_count: number;
  children?: QuestionBankGroup[];
};

/** The learner's answers in one chapter, without the chapters below it. */
export type GroupProgress = { group_id: number; answered_count: number; correct_count: number };
export type QuestionTypeStat = { question_type: string; count: number };

export type KnowledgePointCount = { id: number; title: string; question_count: number };
export type PointsOfQuestions = {
  knowledge_points: KnowledgePointCount[];
  no_knowledge_point_count: number;
};
export type KnowledgeDistribution = {
  /**
   * A flat list, unlike the nested chapters of `QuestionBankGroup`; `parent_id` is what links an
   * entry to the one above it.
   */
  groups: (PointsOfQuestions & {
    group_id: number;
    parent_id: number | null;
    group_title: string;
    question_count: number;
  })[];
  /**
   * Questions outside every chapter have no `group_id` to be listed under, so their points stand
   * apart.
   */
  ungrouped: PointsOfQuestions;
};

/** By bank id. */
export type ReviewCounts = Record<string, { wrong: number; favorite: number; notes: number }>;

export type QuestionItemNote = { id: number; body: string; is_public: boolean; updated_at: string };
export type StarToggle = { is_favorited: boolean; favorite_id: number | null };
export type NotedQuestionItem = { item: QuestionBankItem; note: QuestionItemNote };

/**
 * An import can succeed in part: `count` and `errors` may both have something to tell, so show
 * both.
 */
export type QuestionBankImportResult = {
  count: number;
  /** `row` is the row in the sheet, its heading included. */
  errors: { row?: number | null; message: string }[];
};

export type ItemFilter = {
  group_id?: number;
  question_type?: string;
  difficulty?: string;
  keyword?: string;
  knowledge_point_id?: number;
  tag?: string;
  offset?: number;
  limit?: number;
};
export type ItemsExportOptions = {
  /** "pdf", "docx", "md", "json" or "txt". */
  format: string;
  scope?: string;
  question_type?: string;
  difficulty?: string;
  knowledge_point_id?: number;
  show_answer?: boolean;
  show_explanation?: boolean;
};
type Generation = {
  topic?: string;
  count?: number;
  question_type?: string;
  difficulty?: string;
  language?: string;
  extra_prompt?: string;
};
type Slice = { offset?: number; limit?: number };

/** Nothing is asked about an empty list. */
const aboutSome = <Field extends string, Params extends Record<Field, unknown[]>, Answer>(
  field: Field,
  none: NoInfer<Answer>,
  ask: ((params: Params) => Promise<Answer>) & { loads: string },
) => loadable(ask.loads, async (params: Params) => (params[field].length ? ask(params) : none));

/**
 * The type is written out because the reader mentions itself, and TypeScript cannot infer a type
 * from its own initializer.
 */
const group: Reading<QuestionBankGroup> = record<QuestionBankGroup>({
  question_count: 0,
  // The arrow puts off the use of `group` until an answer is read. A plain `list(group)` would run
  // while the constant is still being set up and throw a ReferenceError. It also lets the same
  // reader go down through chapters of any depth.
  children: (sent) => list(group)(sent),
});
/**
 * Kept as plain fields, not as a finished reader, so that `distribution` can spread them into each
 * chapter and also use them alone for `ungrouped`.
 */
const points = {
  knowledge_points: list(record<KnowledgePointCount>({ question_count: 0 })),
  no_knowledge_point_count: 0,
};
const distribution = record<KnowledgeDistribution>({
  groups: list(record<KnowledgeDistribution['groups'][number]>({ ...points, question_count: 0 })),
  ungrouped: record<PointsOfQuestions>(points),
});
/**
 * Shared by the calls that answer a page of bare questions; noted questions come paired with their
 * note and need another reader.
 */
const items = page<QuestionBankItem>();

/**
 * Read it from the inside out: the call brings a page, `pick` keeps its `items`, and a failure
 * becomes an empty list. A caller who names no limit asks for 50 banks at most. `include_public`
 * is missing from the parameter type, so typed callers cannot change it.
 */
export const getMyQuestionBanks = orElse(
  'getMyQuestionBanks',
  [],
  pick(
    'items',
    [],
    call('GET /question-banks', { defaults: { include_public: false, limit: 50 }, timeout: SHORT_TIMEOUT })<
      Page<QuestionBank>,
      Slice
    >,
  ),
);
/**
 * Null stands for a bank that could not be loaded, whatever the reason, so callers cannot tell a
 * deleted one from a lost connection.
 */
export const getQuestionBank = orElse(
  'getQuestionBank',
  null,
  call('GET /question-banks/{bank_id}', { timeout: SHORT_TIMEOUT })<QuestionBank>,
);
/**
 * Has no `orElse` around it, so no fallback value hides a failed deletion; the caller has to
 * handle the rejection.
 */
export const deleteQuestionBank = call('DELETE /question-banks/{bank_id}')<unknown>;
/**
 * Two cases lead to an empty list: `list(group)` covers the `tree` inside an answer, and the outer
 * [] covers a request that failed.
 */
export const getQuestionBankGroups = orElse(
  'getQuestionBankGroups',
  [],
  pick(
    'tree',
    [],
    call('GET /question-banks/{bank_id}/groups', {
      answer: record<{ tree: QuestionBankGroup[] }>({ tree: list(group) }),
      timeout: SHORT_TIMEOUT,
    })<{ tree: QuestionBankGroup[] }>,
  ),
);
/**
 * These counts leave out the chapters below, while a chapter's `question_count` includes them.
 * With 4 questions of its own and 6 in a chapter below, the count is 10, but answers to those 6
 * are listed under the lower chapter. Add them up before working out a share.
 */
export const getQuestionBankGroupProgress = orElse(
  'getQuestionBankGroupProgress',
  [],
  call('GET /question-banks/{bank_id}/practice/group-progress', {
    answer: list(record<GroupProgress>({ answered_count: 0, correct_count: 0 })),
    timeout: SHORT_TIMEOUT,
  })<GroupProgress[]>,
);
export const getQuestionBankQuestionTypeStats = orElse(
  'getQuestionBankQuestionTypeStats',
  { stats: [] },
  call('GET /question-banks/{bank_id}/question-type-stats', {
    answer: record<{ stats: QuestionTypeStat[] }>({ stats: list() }),
    timeout: SHORT_TIMEOUT,
  })<{
    stats: QuestionTypeStat[];
  }>,
);
/**
 * The fallback has the full shape, `ungrouped` included, so that callers can read its lists
 * without checking for a failure first.
 */
export const getKnowledgeDistributionByGroup = orElse(
  'getKnowledgeDistributionByGroup',
  { groups: [], ungrouped: { knowledge_points: [], no_knowledge_point_count: 0 } },
  call('GET /question-banks/{bank_id}/knowledge-points/distribution-by-group', {
    answer: distribution,
  })<KnowledgeDistribution>,
);

export const getQuestionBankItems = orElse(
  'getQuestionBankItems',
  EMPTY_PAGE,
  call('GET /question-banks/{bank_id}/items', { answer: items })<Page<QuestionBankItem>, ItemFilter>,
);
/**
 * The two counts differ in meaning: the one sent is how many questions are wanted, 30 by default,
 * and the one answered can be worked out from the questions that came. A bank with 12 questions
 * may thus answer 12.
 */
export const getQuestionBankRandomPick = orElse(
  'getQuestionBankRandomPick',
  { items: [], count: 0 },
  call('GET /question-banks/{bank_id}/random', {
    answer: record<{ items: QuestionBankItem[]; count: number }>({
      items: list(),
      count: workedOut(({ items }) => items.length),
    }),
    defaults: { count: 30 },
  })<
    { items: QuestionBankItem[]; count: number },
    { count?: number; difficulty?: string; question_type?: string }
  >,
);
/**
 * `ids` is one string joined by commas. `queryOf` would repeat the name for each entry of a list,
 * which makes a far longer address.
 */
const itemsByIds = call('GET /question-banks/{bank_id}/items/by-ids', { answer: items })<
  Page<QuestionBankItem>,
  { ids: string }
>;
/**
 * The layers have an order: `aboutSome` answers an empty list without a request, the inner
 * function splits a long one, and `orElse` stands around both. The inner `loadable` passes on the
 * name of the single call, because `aboutSome` reads `loads` from whatever it is given.
 */
export const getQuestionBankItemsByIds = orElse(
  'getQuestionBankItemsByIds',
  EMPTY_PAGE,
  aboutSome(
    'ids',
    EMPTY_PAGE,
    loadable(itemsByIds.loads, async ({ bank_id, ids }: { bank_id: number; ids: number[] }) => {
      // Rounds up so that the remainder gets a part of its own: 1200 ids make 3 parts, of 500, 500
      // and 200. The last slice may reach past the end, where `slice` simply stops.
      const parts = Array.from({ length: Math.ceil(ids.length / MOST_IN_ADDRESS) }, (_, part) =>
        ids.slice(part * MOST_IN_ADDRESS, (part + 1) * MOST_IN_ADDRESS),
      );
      // The parts are asked for at the same time, yet `Promise.all` keeps their order whichever
      // answers first. One failed part rejects the whole, so callers get the empty page and not a
      // list with a hole in it.
      const pages = await Promise.all(parts.map((part) => itemsByIds({ bank_id, ids: part.join() })));
      // Inside this function the name hides the page reader `items` from above.
      const items = pages.flatMap((page) => page.items);
      // Counts the questions that came, which can be fewer than the ids asked for.
      return { items, total: items.length };
    }),
  ),
);
export const getQuestionBankWrongItems = orElse(
  'getQuestionBankWrongItems',
  EMPTY_PAGE,
  call('GET /question-banks/{bank_id}/practice/wrong-items', {
    answer: items,
    timeout: SHORT_TIMEOUT,
  })<Page<QuestionBankItem>, Slice>,
);
export const getQuestionBankFavoriteItems = orElse(
  'getQuestionBankFavoriteItems',
  EMPTY_PAGE,
  call('GET /question-banks/{bank_id}/practice/favorite-items', {
    answer: items,
    timeout: SHORT_TIMEOUT,
  })<Page<QuestionBankItem>, Slice>,
);
/** Writes questions into the bank, and tells how many. */
export const aiGenerateQuestionBankItems = call('POST /question-banks/{bank_id}/generate', {
  defaults: { language: 'zh' },
  timeout: LONG_TIMEOUT,
})<{ count: number }, Generation>;

/**
 * Only reads, but as a POST, so a long list of banks doesn't have to fit into the address.
 */
const reviewCounts = call('POST /question-banks/practice/review-counts', {
  answer: byName(record<ReviewCounts[string]>({ wrong: 0, favorite: 0, notes: 0 })),
  timeout: SHORT_TIMEOUT,
})<ReviewCounts, { bank_ids: number[] }>;
/**
 * Answers {} for no banks and for a failure alike. A bank may therefore have no entry, so check
 * for one before reading its counts.
 */
export const getQuestionBankReviewCounts = orElse(
  'getQuestionBankReviewCounts',
  {},
  aboutSome('bank_ids', {}, reviewCounts),
);

// Where these fail they answer null: an empty answer would read as "no star" and "no note".
export const toggleQuestionItemFavorite = orElse(
  'toggleQuestionItemFavorite',
  null,
  // Told what is wanted, it stays so where another device was faster.
  call('POST /question-banks/{bank_id}/items/{item_id}/favorite')<StarToggle, { is_favorited?: boolean }>,
);
/** By question id; those without a star have none, or null. */
export const getQuestionItemsFavoritesStatus = orElse(
  'getQuestionItemsFavoritesStatus',
  null,
  aboutSome(
    'item_ids',
    {},
    call('GET /question-banks/{bank_id}/items/favorites-status')<
      Record<string, number | null>,
      { item_ids: number[] }
    >,
  ),
);
/**
 * Null outside means the request failed; `note` being null inside the answer means there is none.
 * Don't merge the two, or a failed load looks like an empty note.
 */
export const getQuestionBankItemNote = orElse(
  'getQuestionBankItemNote',
  null,
  call('GET /question-banks/{bank_id}/items/{item_id}/note')<{ note: QuestionItemNote | null }>,
);
/**
 * Null means that the note was not confirmed as saved, so keep the learner's text until an answer
 * arrives.
 */
export const upsertQuestionBankItemNote = orElse(
  'upsertQuestionBankItemNote',
  null,
  call('PUT /question-banks/{bank_id}/items/{item_id}/note')<
    { note: QuestionItemNote | null },
    { body: string; is_public?: boolean }
  >,
);
export const deleteQuestionBankItemNote = worked(
  'deleteQuestionBankItemNote',
  call('DELETE /question-banks/{bank_id}/items/{item_id}/note'),
);
/** The texts of the learner's notes, by question id. */
export const getQuestionBankItemsNotesStatus = orElse(
  'getQuestionBankItemsNotesStatus',
  null,
  aboutSome(
    'item_ids',
    {},
    call('GET /question-banks/{bank_id}/items/notes-status')<Record<string, string>, { item_ids: number[] }>,
  ),
);
/**
 * Each entry holds the question and the learner's note together, so the question is at `item` and
 * not at the top.
 */
export const getQuestionBankNotedItems = orElse(
  'getQuestionBankNotedItems',
  EMPTY_PAGE,
  call('GET /question-banks/{bank_id}/items/notes', {
    answer: page<NotedQuestionItem>(),
    timeout: SHORT_TIMEOUT,
  })<Page<NotedQuestionItem>, Slice>,
);
/**
 * A failure looks the same as a question without public notes, unlike for the learner's own note,
 * where null tells them apart.
 */
export const getQuestionBankItemPublicNotes = orElse(
  'getQuestionBankItemPublicNotes',
  EMPTY_PAGE,
  call('GET /question-banks/{bank_id}/items/{item_id}/public-notes', {
    answer: page<PublicQuestionNote>(),
  })<Page<PublicQuestionNote>, Slice>,
);

/**
 * The braces in the file name take the option of that name: `format` "pdf" gives questions.pdf.
 * `scope` is "all" unless the caller sends another.
 */
export const downloadQuestionBankItems = download(
  'GET /question-banks/{bank_id}/items/export',
  'questions.{format}',
  { scope: 'all' },
)<ItemsExportOptions>;
/**
 * Shares its address with the full export and differs by method: as a POST it can carry `item_ids`
 * without the limit that an address sets.
 */
export const downloadQuestionBankItemsSelected = download(
  'POST /question-banks/{bank_id}/items/export',
  'questions.{format}',
  { scope: 'selected' },
)<ItemsExportOptions & { item_ids?: number[] }>;
/**
 * The option is called `fmt` here, not `format` as in the exports, and the name in the braces has
 * to match it.
 */
export const downloadQuestionBankImportTemplate = download(
  'GET /question-banks/{bank_id}/items/import-template',
  'question_bank_import_template.{fmt}',
  { fmt: 'xlsx' },
)<{ fmt?: 'xlsx' | 'csv' }>;
/**
 * The text is the start of the message for a failed upload, which ends in the status. Rows that
 * were refused are no such failure; they arrive in `errors` of a normal answer.
 */
export const importQuestionBankItemsFromFile = upload(
  'POST /question-banks/{bank_id}/items/import-file',
  '导入失败：HTTP ',
)<QuestionBankImportResult>;
