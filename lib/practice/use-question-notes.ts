import {
  deleteQuestionBankItemNote,
  getQuestionBankItemNote,
  getQuestionBankItemPublicNotes,
  upsertQuestionBankItemNote,
} from '@/lib/api/question-banks';
import { isAwaited, useLoad } from '@/lib/load';
import { useWriter } from '@/lib/person';
import { alert, choose } from '@/lib/platform/dialog';
import { reloadPractised } from '@/lib/question-bank/practised';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { firstCharacters } from '@/lib/text';
import { useBusy } from '@/lib/use-busy';
import { useUnsaved } from '@/lib/use-unsaved';
import { keepNote, leftNote, letGoOfNote, type NoteDraft } from './left-note';

export type QuestionNotes = ReturnType<typeof useQuestionNotes>;

/** Null for one that was saved or given up on this page. */
type Drafts = Record<number, NoteDraft | null | undefined>;

/** The learner's note on a question, with what they are typing, and the notes that others share. */
export function useQuestionNotes(bank_id: number, item_id: number | undefined) {
  const question = item_id ? { bank_id, item_id } : null;
  const own = useLoad(getQuestionBankItemNote.orThrow, question);
  const others = useLoad(getQuestionBankItemPublicNotes.orThrow, question && { ...question, limit: 20 });
  // Each draft stays with its question, whatever is loaded or saved meanwhile.
  const unsaved = useUnsaved<Drafts>(`notes ${bank_id}`);
  const noteOn = { learnerId: useWriter() ?? null, item_id: item_id ?? 0 };
  const left = useLoad(leftNote, question && noteOn, { fresh: true });
  const draftIn = (drafts?: Drafts | null) => {
    const here = drafts?.[noteOn.item_id];
    return here === undefined ? left.data?.draft : here;
  };
  const kept = draftIn(unsaved.changed);
  const put = (draft: NoteDraft | null) => unsaved.keep((now) => ({ ...now, [noteOn.item_id]: draft }));

  const { body = '', is_public = false } = own.data?.note ?? {};
  const draft = { body, is_public, ...kept };
  const change = (changed: Partial<NoteDraft>) => {
    const next = { before: body, ...draftIn(unsaved.latest()), ...changed };
    put(next);
    keepNote(noteOn, next);
  };
  /** What was typed since `saved` was sent stays, and follows upon that. */
  const letGo = (saved: string) => {
    const now = draftIn(unsaved.latest());
    if (now && now !== kept) return change({ before: saved });
    put(null);
    if (now) letGoOfNote(noteOn, now);
  };

  /** An empty text takes the note away. */
  const { busy: noteSaving, run: save } = useBusy(async (text: string) => {
    if (!question || !(await signedInFirst('请先登录', '登录后可保存笔记'))) return;
    try {
      const found = await getQuestionBankItemNote.orThrow(question);
      const written = await withOther(found.note?.body ?? '', kept?.before ?? body, text);
      if (written === null) return await own.change(() => found);
      const { is_public } = draft;
      const saved = written
        ? await upsertQuestionBankItemNote.orThrow({ ...question, body: written, is_public })
        : await deleteQuestionBankItemNote.orThrow(question).then(() => ({ note: null }));
      await own.change(() => saved);
      reloadPractised();
      letGo(written);
    } catch {
      if (text) alert('保存失败', '笔记保存失败，请稍后再试');
      else alert('删除失败', '笔记删除失败，请稍后再试');
    }
  });

  return {
    currentItemNote: body,
    noteDraft: draft.body,
    notePublicDraft: draft.is_public,
    noteDirty: draft.body !== body || draft.is_public !== is_public,
    noteSaving,
    isNoteKnown: !isAwaited(own) && !isAwaited(left),
    /** It isn't known whether there is a note, which a new one would replace. */
    noteMissing: own.error !== null && !own.data,
    reloadNote: own.reload,
    publicNotes: others.data?.items ?? [],
    onChangeNoteDraft: (text: string) => change({ body: text }),
    onToggleNotePublic: () => change({ is_public: !draft.is_public }),
    onResetNoteDraft: () => letGo(body),
    onDeleteNote: () => save(''),
    onSaveNote: () => save(draft.body.trim() && draft.body),
  };
}

/**
 * What is to be saved where another tab or device has saved its own text since `before`, and null where the learner
 * thinks again.
 */
async function withOther(found: string, before: string, text: string) {
  if (!found || found === before || found === text) return text;
  return choose({
    title: '笔记在别处改过',
    message: `另一个页面或设备保存了：「${firstCharacters(found, 200)}」`,
    choices: [
      ...(text ? [{ label: '两份都留', value: `${found}\n\n${text}` }] : []),
      { label: text ? '覆盖' : '仍要删除', value: text, destructive: true },
      { label: '先不保存', value: null, cancel: true },
    ],
  });
}
