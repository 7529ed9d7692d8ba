import type { QuestionBankImportResult } from '@/lib/api/question-banks';
import { findItems, itemsToReview } from '../banks/finding';
import { draftsOf, onPaper, PRINTED_FORMATS, withAddresses } from '../banks/questions';
import type { Bank } from '../banks/records';
import type { Context } from '../context';
import { inPieces } from '../pieces';
import { refuse } from '../refusal';
import { FileAnswer } from '../route';
import type { Sent } from '../sent';
import type { User } from '../store';

/** With the pictures in it. */
const LARGEST_SHEET = 50 * 1024 ** 2;
const MOST_QUESTIONS = 10_000;

const SCOPES = ['all', 'wrong', 'favorite', 'selected'] as const;
/** What the title says of a file with a part of the bank. */
const PARTS: Partial<Record<(typeof SCOPES)[number], string>> = { wrong: ' · 错题', favorite: ' · 收藏' };

/** Questions as files, to print or to fill in. */
export function questionFileRoutes({ route, store, files, banks, helpers }: Context) {
  /** The questions that a download is to hold; all of them, unless it names some. */
  function chosenFrom(bank: Bank, scope: (typeof SCOPES)[number], wish: Sent, user: User | null) {
    if (scope === 'all') return;
    return new Set(scope === 'selected' ? wish.ids('item_ids') : itemsToReview(store, user, bank, scope));
  }
  async function download(user: User | null, bank: Bank, wish: Sent, origin: string) {
    const scope = wish.choice('scope', SCOPES) ?? 'all';
    const chosen = chosenFrom(bank, scope, wish, user);
    const { items } = findItems(store, bank, {
      question_type: wish.text('question_type'),
      difficulty: wish.text('difficulty'),
      knowledge_point_id: wish.id('knowledge_point_id'),
    });
    const asked = items.filter(({ id }) => !chosen || chosen.has(id));
    // Left out where the whole question is wanted.
    const withAnswer = wish.flag('show_answer') ?? true;
    const withExplanation = wish.flag('show_explanation') ?? true;
    const questions = await inPieces(asked, (piece) =>
      draftsOf(store, bank, piece).map((question) =>
        onPaper(withAddresses(question, origin), withAnswer, withExplanation),
      ),
    );
    const format = wish.choice('format', PRINTED_FORMATS) ?? refuse(400, '请选择格式');
    const title = bank.title + (PARTS[scope] ?? '');
    const printed = { title, description: bank.description, questions };
    return new FileAnswer(
      await helpers.ask(user?.id ?? 'guest', 'printQuestions', title, printed, format, files.folder),
    );
  }
  route.open('GET /question-banks/{bank_id}/items/export')<FileAnswer>(({ user, params, query, origin }) =>
    download(user, banks.seen(user, params.bank_id), query, origin),
  );
  route.open('POST /question-banks/{bank_id}/items/export')<FileAnswer>(({ user, params, body, origin }) =>
    download(user, banks.seen(user, params.bank_id), body, origin),
  );

  route('GET /question-banks/{bank_id}/items/import-template')<FileAnswer>(async ({ user, query }) => {
    const format = query.choice('fmt', ['xlsx', 'csv']) ?? 'xlsx';
    return new FileAnswer(await helpers.ask(user.id, 'importTemplate', format));
  });
  route('POST /question-banks/{bank_id}/items/import-file')<QuestionBankImportResult>(
    async ({ user, params, upload }) => {
      const bank = banks.own(user, params.bank_id);
      const { file } = await upload(() => LARGEST_SHEET);
      const read = helpers.ask(user.id, 'readQuestionFile', file.name, file.arrivedAt);
      const { drafts: sent, errors, pictures } = await read;
      const drafts = banks.newTo(bank, sent);
      const known = sent.length - drafts.length;
      if (known) errors.push({ message: `${known} 道题已经在题库里了` });
      if (store.bankItems.count({ bank_id: bank.id }) + drafts.length > MOST_QUESTIONS)
        refuse(409, `一个题库最多 ${MOST_QUESTIONS} 道题，请导入到新的题库`);
      for (const { path, bytes } of pictures) files.keepAs(path, Buffer.from(bytes));
      return { count: banks.grow(bank, drafts), errors };
    },
  );
}
