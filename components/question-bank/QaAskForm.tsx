/*
 * Collects a question, an optional follow-up and pictures, and asks the AI to explain them. A
 * submit first checks that there is enough to ask, then that the learner is signed in, and only
 * then sends the request. Afterwards it either hands the created task to the caller or polls until
 * the content has an id. Progress goes both to the button and to the caller, failures go to a line
 * under the form, and the fields are emptied only after success.
 */
import { type ReactNode, useState } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import { Button, Card, FailureLine, TextField, ThemedText } from '@/components/ui';
import type { QaExplainRequest } from '@/lib/api/generation';
import { wordsOf } from '@/lib/error-words';
import { pollUntilContentId } from '@/lib/generation/wait-for-content';
import type { LocalFile } from '@/lib/platform/form-file';
import { askForExplanation } from '@/lib/question-bank/explanations';
import type { QuestionBankQaContext } from '@/lib/question-bank/qa-payload';
import { signedInToCreate } from '@/lib/sign-in/signed-in-first';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { useForm } from '@/lib/use-unsaved';
import { type PictureCheck, QuestionPictures } from './QuestionPictures';

type Props = {
  /** "followUpOnly" has the whole question already; in "full" the learner brings it. */
  variant: 'full' | 'followUpOnly';
  source: QaExplainRequest['source'];
  questionBankContext?: QuestionBankQaContext;
  /** What the explanation will be called. */
  generateTitle?: string;
  maxImages?: number;
  /** Stays busy until the explanation is there, also when the learner has left the screen meanwhile. */
  waitForResult?: boolean;
  onAsyncTaskCreated?: (task: { task_id: string; message?: string | null }) => void;
  onContentReady?: (contentId: number) => void;
  onProgressText?: (text: string) => void;
  validateUpload?: PictureCheck;
  tintColor?: string;
  footerSlot?: ReactNode;
  submitButtonLabel?: string;
};

const WORDS = {
  full: {
    question: '哪里还不懂（可选）',
    hint: undefined,
    example: '例：第二步为什么可以这样变形？',
    submit: '生成答疑笔记',
    missing: '请输入题目文字或添加题目截图',
  },
  followUpOnly: {
    question: '向 AI 提问（可选）',
    hint: '可补充「哪里不懂」；不填则根据本题与解析生成通俗讲解。',
    example: '例如：第二步为什么能这样变形？',
    submit: '生成 AI 讲解',
    missing: '题目数据无效，请返回重试',
  },
};

/** Has the AI explain a question. What was typed and picked stays until that has worked. */
export function QaAskForm({
  variant,
  source,
  questionBankContext,
  generateTitle = 'AI 答疑笔记',
  maxImages = 4,
  waitForResult = false,
  onAsyncTaskCreated,
  onContentReady,
  onProgressText,
  validateUpload,
  tintColor,
  footerSlot,
  submitButtonLabel,
}: Props) {
  const { primary } = usePalette();
  // The two texts live in useForm, while the pictures have a state of their own, so emptying the
  // form has to deal with both.
  const { form, put, letGo } = useForm(generateTitle, { question: '', followUp: '' });
  const { question, followUp } = form;
  const [pictures, setPictures] = useState<LocalFile[]>([]);
  const [progress, setProgress] = useState('');
  const [error, setError] = useState('');
  const isFull = variant === 'full';
  const words = WORDS[variant];
  // In "full" either some text other than blanks or one picture is enough, and a follow-up alone
  // is not. In "followUpOnly" only the context counts, whatever was typed.
  const isReady = isFull ? Boolean(question.trim() || pictures.length) : Boolean(questionBankContext);

  // Keeps the button's title and the caller's text in step. An empty text makes the button fall
  // back to its general busy title.
  function tell(text: string) {
    setProgress(text);
    onProgressText?.(text);
  }
  function empty() {
    letGo();
    setPictures([]);
  }
  // Any step that fails rejects the whole call before the form is emptied, so the learner can try
  // again with the same input.
  async function explain() {
    // Blank texts become undefined rather than empty strings. Each variant sends its own kind of
    // question: the typed text in "full", the context in "followUpOnly".
    const asked = {
      title: generateTitle,
      source,
      context_text: (isFull && question.trim()) || undefined,
      user_question: followUp.trim() || undefined,
      question_bank_context: isFull ? undefined : questionBankContext,
    };
    const task = await askForExplanation(asked, pictures);
    if (task.message) tell(task.message);
    if (waitForResult) {
      // The poll is given tell, so that it can report progress under way. The form is emptied
      // before the caller learns the content id.
      const contentId = await pollUntilContentId(task.task_id, tell);
      empty();
      onContentReady?.(contentId);
    } else {
      // Here the caller hears of the task first; if the callback threw, the form would keep its
      // content and the failure would be shown.
      onAsyncTaskCreated?.(task);
      empty();
    }
  }
  const { busy, run: submit } = useBusy(async () => {
    // The button is only dimmed when something is missing, not disabled, so that pressing it can
    // say what.
    if (!isReady) return setError(words.missing);
    // Without a sign-in the submit ends here, with nothing sent and the input untouched.
    if (!(await signedInToCreate())) return;
    Keyboard.dismiss();
    setError('');
    tell(waitForResult ? '任务已创建，排队中...' : '');
    // Because the failure is caught here, the line below runs in either case and clears the
    // progress text.
    await explain().catch((failure) => setError(wordsOf(failure, '提交失败，请稍后重试')));
    tell('');
  });

  return (
    <Card style={styles.form}>
      {isFull ? (
        <TextField
          multiline
          label="题目与解析（可粘贴文字）"
          placeholder="粘贴题干、选项或原有解析，也可只传图"
          most={MOST_PASTED}
          readOnly={busy}
          value={question}
          onChangeText={(text) => put({ question: text })}
          style={styles.question}
        />
      ) : null}
      <TextField
        multiline
        label={words.question}
        hint={words.hint}
        placeholder={words.example}
        most={MOST_ASKED}
        readOnly={busy}
        value={followUp}
        onChangeText={(text) => put({ followUp: text })}
      />
      <QuestionPictures
        pictures={pictures}
        most={maxImages}
        disabled={busy}
        check={validateUpload}
        onChange={setPictures}
      />
      <Button
        icon="sparkles"
        title={busy ? progress || '提交中...' : (submitButtonLabel ?? words.submit)}
        busy={busy}
        onPress={submit}
        style={[{ backgroundColor: tintColor ?? primary }, !isReady && styles.off]}
      />
      {waitForResult ? (
        <ThemedText type="hint">
          AI 讲解大概需要 20-60 秒，排队高峰可能更久，可稍后到「生成记录」查看。
        </ThemedText>
      ) : null}
      <FailureLine text={error} />
      {footerSlot}
    </Card>
  );
}

/**
 * These limits stand below the component that reads them. That works because they are read on
 * rendering, when the module has been evaluated.
 */
const MOST_PASTED = 10_000;
const MOST_ASKED = 1000;

const styles = StyleSheet.create({
  form: { padding: 14, gap: 16 },
  question: { minHeight: 126 },
  off: { opacity: 0.55 },
});
