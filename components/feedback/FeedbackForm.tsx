/*
 * Collects a category, a description and a contact in a draft that lives outside the form, and
 * sends them. useFeedbackDraft makes this draft, with first values that depend on whether a source
 * is given; the form reads its fields and writes each change back with put. Sending goes through
 * submitFeedback, and only its success lets go of the sent text, clears the route's draft
 * parameter and reloads the records. The brief form takes the same path with shorter wording.
 */
import { router, useNavigation } from 'expo-router';
import { ScrollView, StyleSheet } from 'react-native';
import { Button, ChipRow, Fields, TextField, ThemedText } from '@/components/ui';
import { feedbackApi } from '@/lib/api/feedback';
import { CONTACT_WECHAT_ID, IS_ANDROID_TEMP } from '@/lib/build';
import { FEEDBACK_CATEGORIES } from '@/lib/feedback/categories';
import { type Draft, isEnough, MOST_DESCRIBED, useDraft } from '@/lib/feedback/draft';
import { submitFeedback } from '@/lib/feedback/submit';
import type { StudyFeedbackSource } from '@/lib/launchers/study-help';
import { reloadShown } from '@/lib/load';
import { device } from '@/lib/platform/device';
import { tell } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { ContactField } from './ContactField';

type FeedbackDraft = Draft<{ category: string; content: string; contact: string }>;

/** Where the learner came from their studies, it is about what they were doing there. */
export const useFeedbackDraft = (source: StudyFeedbackSource | undefined, content: string): FeedbackDraft =>
  useDraft(
    source ?? 'general',
    { category: source ? 'content' : 'bug', content, contact: '' },
    source && { category: 'content' },
  );

const SUCCESS = {
  usual: '感谢反馈，我们会尽快处理！',
  report:
    '感谢反馈。处理进展原则上在 3 个工作日内通过「消息通知」告知；若需人工沟通请前往「我的 → 联系我们」。',
};
/**
 * Categories without an entry get a general line in the form. A brief form shows none of these,
 * since its own element stands in that place.
 */
const HINTS: Record<string, string> = {
  feature: IS_ANDROID_TEMP
    ? '提交后可在「我的反馈」查看官方回复'
    : '可先使用「AI 助手」预检需求，再一键填入反馈描述；提交后可在「我的反馈」查看官方回复',
  report: '提交后请留意「消息通知」；需要人工沟通可在「我的 → 联系我们」添加客服微信',
};

/**
 * Only the label of 'report' differs; its value stays, so the same category is sent from either
 * form.
 */
const BRIEF_CATEGORIES = FEEDBACK_CATEGORIES.map((one) =>
  one.value === 'report' ? { ...one, label: '违规投诉' } : one,
);

type Props = {
  draft: FeedbackDraft;
  source?: StudyFeedbackSource;
  /** Wishes can be talked over first. */
  onWish?: () => void;
  /**
   * Called after the thanks, once the promise from tell has resolved.
   */
  onSent?: () => void;
  /** Asked in the middle of studying, in a few words; the way to all of it stands below. */
  brief?: { more: React.ReactNode };
};

/** Takes down what doesn't work, or could be better. */
export function FeedbackForm({ draft, source, onWish, onSent, brief }: Props) {
  const { category, content, contact } = draft.fields;
  // Whoever is studying doesn't go into it further.
  const isReport = category === 'report' && !brief;
  const navigation = useNavigation();
  const sending = useBusy(
    async () => {
      // A report goes out without a contact even if one was typed under another category, since
      // the field is hidden by then and the learner couldn't see what is sent.
      const isSent = await submitFeedback({
        category,
        content: content.trim(),
        contact: isReport ? '' : contact.trim(),
        device_info: device.os_version,
        app_version: device.app_version,
        source,
      });
      // Stops before anything is cleared, so that the draft remains for another try.
      if (!isSent) return;
      // The content passed here is the text as it stood when this run began. A brief form clears
      // only the description and keeps the contact, while the full one clears both.
      draft.letGo(content, brief ? { content: '' } : { content: '', contact: '' });
      // A reload would bring back what has been sent.
      router.setParams({ draft: undefined });
      reloadShown(feedbackApi.getList.orThrow);
      // Sending takes time, and the learner may have gone to another screen. Neither the thanks
      // nor onSent follows them there, but the draft and the records have been dealt with by now.
      if (!navigation.isFocused()) return;
      tell('提交成功', isReport ? SUCCESS.report : SUCCESS.usual).then(onSent);
    },
    { failed: '提交失败' },
  );
  // The category is put into the draft before onWish is called, so 'feature' is already chosen
  // when the learner comes back to the form.
  const choose = (category: string) => {
    draft.put({ category });
    if (category === 'feature') onWish?.();
  };

  // Without brief, ContactField gets undefined as its placeholder and so uses its own longer
  // default.
  return (
    <ScrollView keyboardShouldPersistTaps="handled">
      <Fields busy={sending.busy} style={styles.page}>
        <ThemedText type="label">问题类型</ThemedText>
        <ChipRow
          wrap
          options={brief ? BRIEF_CATEGORIES : FEEDBACK_CATEGORIES}
          value={category}
          onChange={choose}
        />
        <TextField
          multiline
          counted
          label="问题描述"
          placeholder={
            brief
              ? '请详细描述题目、闪卡或使用中遇到的问题（至少 5 个字）'
              : isReport
                ? '请描述违规内容及相关信息（至少 5 个字）'
                : '请详细描述您遇到的问题或建议（至少 5 个字）'
          }
          most={MOST_DESCRIBED}
          value={content}
          onChangeText={(content) => draft.put({ content })}
          style={styles.lines}
        />
        {isReport ? (
          <ThemedText type="hint">
            无需填写联系方式：处理进展原则上在 3 个工作日内通过 App 内「消息通知」告知您。如有疑问，可在「我的
            → 联系我们」添加客服微信（{CONTACT_WECHAT_ID}）。
          </ThemedText>
        ) : (
          <ContactField
            label="联系方式（选填）"
            placeholder={brief && '手机号 / 邮箱 / 微信'}
            draft={draft}
          />
        )}
        <Button
          title={isReport ? '提交举报' : '提交反馈'}
          busy={sending.busy}
          disabled={!isEnough(draft.fields)}
          onPress={sending.run}
        />
        {brief?.more ?? (
          <ThemedText type="hint" style={styles.hint}>
            {HINTS[category] ?? '提交后我们会尽快查看处理，感谢您的支持'}
          </ThemedText>
        )}
      </Fields>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  lines: { minHeight: 130 },
  hint: { textAlign: 'center' },
});
