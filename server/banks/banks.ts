import type { QuestionBank, QuestionBankGroup } from '@/lib/api/question-banks';
import { isFound } from '@/lib/discover/exam-names';
import { grouped } from '@/lib/grouped';
import { now } from '../clock';
import { addressOf } from '../files';
import type { Leftovers } from '../leftovers';
import type { Contents } from '../library/contents';
import { eachAlone } from '../patience';
import { gone, refuse } from '../refusal';
import { type Shown, without } from '../shown';
import type { Store, User } from '../store';
import { addQuestions, draftsOf, gatherOthers, needPictures } from './questions';
import type { Bank, QuestionDraft } from './records';

type BankDraft = Partial<Omit<Bank, 'id'>> & { title: string };

export type Banks = ReturnType<typeof openBanks>;

/** Question banks: who sees them, what stands in them, and how they grow. */
export function openBanks(store: Store, contents: Contents, leftovers: Leftovers) {
  const quizOf = ({ content_id }: Bank) => (content_id ? store.contents.get(content_id) : undefined);
  /** That of a generated quiz lies in the recycle bin with it. */
  const isBinned = (bank: Bank) => Boolean(quizOf(bank)?.deleted_at);
  /** Its lesson is gone, and stays only in the copies that others follow. */
  function isLeft(bank: Bank) {
    const node_id = quizOf(bank)?.node_id;
    return Boolean(node_id && !store.courseNodes.get(node_id));
  }
  const isGuest = ({ id: user_id }: User, bank_id: number) =>
    store.bankGuests.first({ user_id, bank_id }) !== undefined;
  function find(user: User | null, id: number) {
    const bank = store.banks.get(id);
    const isSeen =
      bank &&
      !isBinned(bank) &&
      (bank.is_public ||
        bank.user_id === user?.id ||
        (user && (isGuest(user, id) || contents.isOpen(user, bank.content_id))));
    return isSeen ? bank : undefined;
  }
  const seen = (user: User | null, id: number) => find(user, id) ?? gone('题库不存在或已删除');
  const ownOf = (user: User) =>
    store.banks
      .where({ user_id: user.id }, { newest: true })
      .filter((bank) => !isBinned(bank) && !isLeft(bank));

  function item(user: User | null, place: { bank_id: number; item_id: number }) {
    const bank = seen(user, place.bank_id);
    const found = store.bankItems.get(place.item_id);
    return found?.bank_id === bank.id ? found : gone('题目不存在或已删除');
  }

  function add(draft: BankDraft & { user_id: number }, questions: QuestionDraft[] = []) {
    return store.together(() => {
      const bank = store.banks.add(draft);
      addQuestions(store, bank, questions);
      return bank;
    });
  }

  /** The same questions for another learner, or for another content. */
  function copy(bank: Bank, place: Pick<Bank, 'user_id' | 'content_id'>) {
    const { id: copied_from_id, created_at: _, updated_at: __, ...fields } = bank;
    const questions = draftsOf(store, bank, store.bankItems.where({ bank_id: copied_from_id }));
    return add({ ...fields, ...place, copied_from_id, is_public: false }, questions);
  }

  function remove({ id: bank_id }: Bank) {
    const round_id = store.rounds.where({ bank_id }).map(({ id }) => id);
    store.answers.removeWhere({ round_id });
    const pictures = store.bankPictures.where({ bank_id });
    for (const table of [
      store.bankGuests,
      store.bankPictures,
      store.rounds,
      store.lastVerdicts,
      store.itemNotes,
      store.itemFavorites,
      store.bankItems,
      store.knowledgePoints,
      store.bankGroups,
    ])
      table.removeWhere({ bank_id });
    store.banks.remove(bank_id);
    for (const { file } of pictures) leftovers.release(file);
  }

  /** Whoever holds a copy of a bank is led to that. */
  const heldBy = (user: User | null, { id }: { id: number }) =>
    (user && store.banks.first({ user_id: user.id, copied_from_id: id })?.id) ?? id;
  /** A quiz goes with its content, and what is public stays for those who practise it. */
  const isRemovable = ({ user_id, content_id, is_public }: Bank, user: User | null) =>
    user_id === user?.id && !content_id && !is_public;

  const countLearners = ({ id: bank_id }: Bank) => store.rounds.countBy('user_id', { bank_id }).size;

  function listed(banks: Bank[], viewer: User | null, origin: string): Shown<QuestionBank>[] {
    const questions = store.bankItems.countBy('bank_id', { bank_id: banks.map(({ id }) => id) });
    const owners = store.users.where({ id: banks.map(({ user_id }) => user_id) });
    const user_id = viewer?.id ?? 0;
    const quizzes = store.contents.where({
      id: banks.flatMap(({ content_id }) => content_id ?? []),
      user_id,
      node_id: null,
    });
    return banks.map((bank): Shown<QuestionBank> => {
      const owner = owners.find(({ id }) => id === bank.user_id);
      return {
        ...without(bank, 'category_id', 'subcategory_id', 'copied_from_id'),
        content_id: quizzes.find(({ id }) => id === bank.content_id)?.id ?? null,
        question_count: questions.get(bank.id) ?? 0,
        usage_count: countLearners(bank),
        creator_user_id: bank.user_id,
        creator_nickname: owner?.nickname,
        creator_avatar: addressOf(origin, owner?.avatar_url),
        viewer_relationship: bank.user_id === viewer?.id ? 'owner' : 'none',
        can_delete: isRemovable(bank, viewer),
      };
    });
  }

  // A generated quiz and its bank come and go together.
  contents.owns({
    copy(from, to) {
      for (const bank of store.banks.where({ content_id: from.id }))
        copy(bank, { user_id: to.user_id, content_id: to.id });
    },
    remove: (content_id) => store.banks.where({ content_id }).forEach(remove),
  });

  // Banks from before this was done whenever they grew.
  eachAlone(store.bankGroups.countBy('bank_id', {}).keys(), (id) => gatherOthers(store, id));
  if (!store.bankPictures.count({}))
    eachAlone(store.bankItems.where({}, { letters: 'uploads' }), (item) =>
      needPictures(store, item.bank_id, item),
    );

  return {
    remove,
    removeOwn(user: User, id: number) {
      const bank = seen(user, id);
      if (!isRemovable(bank, user)) refuse(403, '这个题库不能删除');
      store.together(() => remove(bank));
    },
    find,
    seen,
    item,
    own(user: User, id: number) {
      const bank = seen(user, id);
      return bank.user_id === user.id ? bank : refuse(403, '只有题库创建者可以添加题目');
    },
    /** The learner's own banks, then those of others that they practise or were handed. */
    of(user: User) {
      const practised = [...store.rounds.countBy('bank_id', { user_id: user.id }).keys()];
      const handed = store.bankGuests.where({ user_id: user.id }).map(({ bank_id }) => bank_id);
      const others = store.banks.where({ id: [...practised, ...handed] }, { newest: true });
      return [...ownOf(user), ...others.filter(({ id, user_id }) => user_id !== user.id && find(user, id))];
    },
    /** What everybody may practise, the newest first. */
    market: (keyword: string, wanted: { [Field in keyof Bank]?: Bank[Field] }) =>
      store.banks
        .where({ ...wanted, is_public: true }, { newest: true })
        .filter(({ title, description, category_name, subcategory_name }) =>
          isFound(keyword, { named: [title, category_name, subcategory_name], told: [description] }),
        ),
    shown: (bank: Bank, viewer: User | null, origin: string) =>
      listed([bank], viewer, origin)[0] as Shown<QuestionBank>,
    listed,
    heldBy,
    /** As the market shows them. */
    offered: (list: Bank[], viewer: User | null, origin: string) =>
      listed(list, viewer, origin).map((bank) => ({ ...bank, id: heldBy(viewer, bank) })),
    countLearners,

    /** A new bank with its questions; that of a generated quiz names its content. */
    add,
    /** Those that the bank doesn't have yet. Pictures can't be compared: what has one counts as another question. */
    newTo({ id: bank_id }: Bank, questions: QuestionDraft[]) {
      const wordsOf = ({ question, options = [], answer }: QuestionDraft) =>
        JSON.stringify([question, options.map(({ text }) => text), answer]);
      const isPictured = ({ question_image_url, options = [] }: QuestionDraft) =>
        Boolean(question_image_url) || options.some(({ image_url }) => image_url);
      const known = new Set(store.bankItems.where({ bank_id }).map(wordsOf));
      return questions.filter((one) => isPictured(one) || !known.has(wordsOf(one)));
    },
    /** More questions for a bank; answers how many came in. */
    grow: (bank: Bank, questions: QuestionDraft[]) =>
      store.together(() => {
        store.banks.change(bank.id, { updated_at: now() });
        addQuestions(store, bank, questions);
        return questions.length;
      }),
    /** A copy of one's own, to practise, add to and compose papers from. */
    give: (bank: Bank, user: User) => copy(bank, { user_id: user.id, content_id: null }),

    chapters({ id: bank_id }: Bank): QuestionBankGroup[] {
      const questions = store.bankItems.countBy('group_id', { bank_id });
      const inside = grouped(store.bankGroups.where({ bank_id }), ({ parent_id }) => parent_id);
      const below = (parent: number | null): QuestionBankGroup[] =>
        (inside.get(parent) ?? []).map(({ id, parent_id, title }) => {
          const children = below(id);
          const question_count = children.reduce(
            (sum, child) => sum + child.question_count,
            questions.get(id) ?? 0,
          );
          return { id, parent_id, title, question_count, children };
        });
      return below(null);
    },
  };
}
