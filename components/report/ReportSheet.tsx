/*
 * Collects a reason, a note and the wish to hide, sends them as feedback and then hides the target
 * if asked to. `ReportSheet` holds the form and the sending state, while `ReportForm` draws the
 * fields and submits. There are two ways to close: `close` drops what was filled in, and `onPause`
 * keeps it for after the sign-in. Hiding waits until the report has gone through.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BottomSheet, Button, Icon, Tap, TextField, ThemedText } from '@/components/ui';
import type { FeedbackSubmission } from '@/lib/api/feedback';
import { CONTACT_WECHAT_ID } from '@/lib/build';
import { submitFeedback } from '@/lib/feedback/submit';
import { markHidden, type ReportTarget, targetKey } from '@/lib/hidden-content';
import { logger } from '@/lib/logger';
import { alert, alertError } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';
import { useForm } from '@/lib/use-unsaved';

/**
 * The code is kept in the form and sent as `reason_code`, while the label goes into the text of
 * the report. Codes must differ from each other, as they serve for the lookup and as React keys.
 */
const REPORT_REASONS = [
  { code: 'inaccurate', label: '内容不准确 / 有错误' },
  { code: 'hate', label: '仇恨歧视 / 政治敏感' },
  { code: 'privacy', label: '侵犯隐私 / 个人信息' },
  { code: 'copyright', label: '侵犯知识产权' },
  { code: 'illegal', label: '违法内容' },
  { code: 'other', label: '其他' },
];
type Reason = (typeof REPORT_REASONS)[number];
/**
 * The empty reason matches no code, so the form opens with nothing picked and can't be submitted
 * yet. Hiding is on until the learner unticks it.
 */
const BLANK = { reason: '', note: '', hide: true };
const MOST_NOTED = 500;
const NOTICE = `处理进展将在 3 个工作日内通过 App 内「消息通知」告知您。若仍有疑问，可在「我的 → 联系我们」添加客服微信（${CONTACT_WECHAT_ID}）反馈。`;
const SENT_MESSAGE = `我们将于 3 个工作日内通过 App 内「消息通知」与您同步处理进展，无需填写联系方式。

若仍有疑问，请前往「我的 → 联系我们」添加客服微信（${CONTACT_WECHAT_ID}）继续反馈。感谢您的监督。`;

type Props = ReportTarget & {
  visible: boolean;
  onClose: () => void;
  /** Told whether the learner has also hidden what was reported. */
  onReported?: (hidden: boolean) => void;
  /**
   * On unless set to false. `onReported` is called either way, just before the alert.
   */
  showSuccessAlert?: boolean;
};

/** Reports content that somebody or the AI has made, and hides it from now on if wanted. */
export function ReportSheet({ visible, onClose, ...report }: Props) {
  // Kept up here rather than in the form because the sheet's own closing depends on it.
  const [sending, setSending] = useState(false);
  // The name holds the target, as in `report of course:42`, so what was filled in for one isn't
  // offered for another.
  const filled = useForm(`report of ${targetKey(report.targetType, report.targetId)}`, BLANK);
  // What was filled in goes with the sheet.
  function close() {
    filled.letGo();
    onClose();
  }
  // While a report is on its way the sheet's request to close is ignored, and the cancel button is
  // disabled as well.
  return (
    <BottomSheet visible={visible} title="举报内容" onClose={() => sending || close()}>
      <ReportForm
        {...report}
        filled={filled}
        sending={sending}
        setSending={setSending}
        onClose={close}
        onPause={onClose}
      />
    </BottomSheet>
  );
}

/**
 * Here `onClose` is the parent's `close`, which also forgets the form. `onPause` is the bare
 * closing handed in from outside.
 */
type FormProps = Omit<Props, 'visible'> & {
  filled: ReturnType<typeof useForm<typeof BLANK>>;
  sending: boolean;
  setSending: (sending: boolean) => void;
  /** Closes it for the sign-in, after which it goes on as it was filled in. */
  onPause: () => void;
};

function ReportForm({ filled, sending, setSending, onClose, onPause, ...report }: FormProps) {
  const { targetType, targetId, onReported, showSuccessAlert = true } = report;
  const { form, put } = filled;
  const { note, hide } = form;
  // The very object from the list, or undefined while none is picked. The rows compare by identity
  // to find the picked one.
  const reason = REPORT_REASONS.find(({ code }) => code === form.reason);

  // Goes on to hiding and closing only when the report was sent. The other two ways out reset
  // `sending` themselves and keep the form: one closes the sheet for the sign-in, the other leaves
  // it open under the error dialog.
  async function submit() {
    // The button is disabled without a reason too; this check also tells TypeScript that `reason`
    // is defined from here on.
    if (!reason) return;
    setSending(true);
    try {
      // A false result isn't an error: the sheet makes way for the sign-in, and no success is
      // announced.
      if (!(await submitFeedback(reportOf(report, reason, note)))) {
        setSending(false);
        return onPause();
      }
    } catch (error) {
      logger.error('[ReportButton] 提交举报失败', error);
      // Reset before the dialog, so the learner can submit again once it is dismissed.
      setSending(false);
      alertError('提交失败', error);
      return;
    }
    // Awaited before the sheet closes, so `onReported` is told of a hiding that has already been
    // carried out.
    if (hide) await markHidden(targetType, targetId);
    setSending(false);
    // Forgets the form too, so the next report on this target starts blank.
    onClose();
    onReported?.(hide);
    if (showSuccessAlert) alert('举报已提交', SENT_MESSAGE);
  }

  return (
    <>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        <ThemedText type="hint">{NOTICE}</ThemedText>
        <View role="radiogroup" aria-label="举报理由" style={styles.reasons}>
          {REPORT_REASONS.map((one) => (
            <ReasonRow
              key={one.code}
              label={one.label}
              picked={one === reason}
              onPress={() => put({ reason: one.code })}
            />
          ))}
        </View>
        <TextField
          multiline
          counted
          label="补充说明（选填）"
          placeholder="举报的具体内容（如违规片段、具体描述）"
          most={MOST_NOTED}
          value={note}
          onChangeText={(note) => put({ note })}
        />
        <Tap role="checkbox" aria-checked={hide} onPress={() => put({ hide: !hide })} style={styles.hide}>
          <CheckBox on={hide} />
          <ThemedText style={styles.reasonText}>同时屏蔽此内容，不再显示给我</ThemedText>
        </Tap>
      </ScrollView>
      <View style={styles.buttons}>
        <Button kind="soft" title="取消" disabled={sending} onPress={onClose} style={styles.cancel} />
        <Button
          title="提交举报"
          busy={sending}
          disabled={!reason}
          onPress={submit}
          style={[styles.submit, !reason && styles.noReason]}
        />
      </View>
    </>
  );
}

/**
 * Puts the reason's label in front of the trimmed note. The label 其他 with the note " 抄来的 " becomes
 * 【其他】抄来的, and a note of nothing but spaces gives way to a fixed remark. The target goes out
 * twice, joined into `source` as `course:42` and split into its type and its id as a string.
 */
function reportOf(
  { targetType, targetId }: ReportTarget,
  { code, label }: Reason,
  note: string,
): FeedbackSubmission {
  return {
    category: 'report',
    content: `【${label}】${note.trim() || '（用户未补充说明）'}`,
    contact: '',
    source: targetKey(targetType, targetId),
    target_type: targetType,
    target_id: String(targetId),
    reason_code: code,
  };
}

/**
 * Draws what it is told; the form decides which row is picked. The border is there in both states
 * and only changes colour, so picking a row doesn't shift its text.
 */
function ReasonRow({ label, picked, onPress }: { label: string; picked: boolean; onPress: () => void }) {
  const { primary, border, mutedIcon } = usePalette();
  return (
    <Tap
      role="radio"
      aria-checked={picked}
      onPress={onPress}
      style={[styles.reason, { borderColor: picked ? primary : border }, picked && styles.picked]}
    >
      <Icon
        name={picked ? 'radio-button-on' : 'radio-button-off'}
        size={20}
        color={picked ? primary : mutedIcon}
      />
      <ThemedText style={styles.reasonText}>{label}</ThemedText>
    </Tap>
  );
}

/**
 * Only the picture. The role, the checked state and the press belong to the `Tap` around it.
 */
function CheckBox({ on }: { on: boolean }) {
  const { primary, mutedIcon } = usePalette();
  return (
    <View style={[styles.box, { borderColor: on ? primary : mutedIcon }, on && { backgroundColor: primary }]}>
      {on ? <Icon name="checkmark" size={14} color="#ffffff" /> : null}
    </View>
  );
}

/**
 * `noReason` is listed after `submit` where it is used, so its grey background holds until a
 * reason is picked.
 */
const styles = StyleSheet.create({
  form: { paddingHorizontal: 20, paddingBottom: 4 },
  reasons: { marginVertical: 12, gap: 8 },
  reason: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderWidth: 1,
    borderRadius: 12,
    paddingHorizontal: 14,
  },
  picked: { backgroundColor: 'rgba(99, 102, 241, 0.08)' },
  reasonText: { fontSize: 14 },
  count: { marginTop: 4, textAlign: 'right' },
  hide: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 10 },
  box: {
    width: 20,
    height: 20,
    borderRadius: 6,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  buttons: { flexDirection: 'row', gap: 12, paddingHorizontal: 20, paddingTop: 12 },
  cancel: { flex: 1 },
  submit: { flex: 2 },
  noReason: { backgroundColor: 'rgba(120,120,120,0.35)', opacity: 1 },
});
