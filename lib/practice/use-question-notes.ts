import {
  deleteQuestionBankItemNote,
  getQuestionBankItemNote,
  getQuestionBankItemPublicNotes,
  type QuestionItemNote,
  upsertQuestionBankItemNote,
} from '@/lib/api/question-banks';
import { isAwaited, useLoad } from '@/lib/load';
import { forgetWithPerson } from '@/lib/person';
import { alert } from '@/lib/platform/dialog';
import { reloadPractised } from '@/lib/question-bank/practised';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';
import { useUnsaved } from '@/lib/use-unsaved';

export type QuestionNotes = ReturnType<typeof useQuestionNotes>;

type Draft = Partial<Pick<QuestionItemNote, 'body' | 'is_public'>>;
type Drafts = Record<number, Draft | undefined>;

/** What was written in each bank and not saved, for whoever comes back to it. */
const left = new Map<number, Drafts>();
forgetWithPerson(() => left.clear());

/** The learner's note on a question, with what they are typing, and the notes that others share. */
export function useQuestionNotes(bank_id: number, item_id: number | undefined) {
  const question = item_id ? { bank_id, item_id } : null;
  const own = useLoad(getQuestionBankItemNote.orThrow, question);
  const others = useLoad(getQuestionBankItemPublicNotes.orThrow, question && { ...question, limit: 20 });
  // Each draft stays with its question, whatever is loaded or saved meanwhile.
  const unsaved = useUnsaved<Drafts>(`notes ${bank_id}`);
  const kept = (unsaved.changed ?? left.get(bank_id))?.[item_id ?? 0];
  const keep = (change: (now?: Drafts) => Drafts) =>
    unsaved.keep((now = left.get(bank_id)) => {
      const drafts = change(now);
      left.set(bank_id, drafts);
      return drafts;
    });

  const { body = '', is_public = false } = own.data?.note ?? {};
  const draft = { body, is_public, ...kept };
  const setDraft = (changed: Draft | undefined) => {
    if (item_id) keep((now) => ({ ...now, [item_id]: changed && { ...now?.[item_id], ...changed } }));
  };

  type Send = () => Promise<QuestionItemNote | null>;
  const { busy: noteSaving, run: save } = useBusy(async (send: Send, title: string, message: string) => {
    if (!item_id || !(await signedInFirst('请先登录', '登录后可保存笔记'))) return;
    try {
      const note = await send();
      await own.change(() => ({ note }));
      reloadPractised();
      keep((now) => ({ ...now, [item_id]: now?.[item_id] === kept ? undefined : now?.[item_id] }));
    } catch {
      alert(title, message);
    }
  });
  const onDeleteNote = () =>
    save(
      async () => {
        if (question) await deleteQuestionBankItemNote.orThrow(question);
        return null;
      },
      '删除失败',
      '笔记删除失败，请稍后再试',
    );

  return {
    currentItemNote: body,
    noteDraft: draft.body,
    notePublicDraft: draft.is_public,
    noteDirty: draft.body !== body || draft.is_public !== is_public,
    noteSaving,
    isNoteKnown: !isAwaited(own),
    /** It isn't known whether there is a note, which a new one would replace. */
    noteMissing: own.error !== null && !own.data,
    reloadNote: own.reload,
    publicNotes: others.data?.items ?? [],
    onChangeNoteDraft: (text: string) => setDraft({ body: text }),
    onToggleNotePublic: () => setDraft({ is_public: !draft.is_public }),
    onResetNoteDraft: () => setDraft(undefined),
    onDeleteNote,
    onSaveNote: () =>
      draft.body.trim()
        ? save(
            async () =>
              question ? (await upsertQuestionBankItemNote.orThrow({ ...question, ...draft })).note : null,
            '保存失败',
            '笔记保存失败，请稍后再试',
          )
        : onDeleteNote(),
  };
}
