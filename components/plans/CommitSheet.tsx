/*
 * Shows a sheet with a form for the start date and commits the plan to the calendar on that day.
 * The form only holds the text of the date; the sheet checks it, sends it and then refreshes both
 * the list of plans and whatever the caller reloads in onCommitted.
 */
import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BottomSheet, Button, ChipRow, TextField, ThemedText } from '@/components/ui';
import { studyPlanBoardApi } from '@/lib/api/study-plans';
import { daysAfter, formatDateKeyLocal, getMondayLocal, parseIsoLocal } from '@/lib/days';
import { reloadShown } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { useNow } from '@/lib/use-now';

type Props = { planId: number; visible: boolean; onClose: () => void; onCommitted: () => Promise<unknown> };

/** Asks when a plan begins, and puts it into the calendar. It stays open until that is done. */
export function CommitSheet({ planId, visible, onClose, onCommitted }: Props) {
  const navigation = useNavigation();
  const { busy, run } = useBusy(
    async (start_date: string) => {
      // Returns before onClose, so the sheet stays open and the date can be corrected.
      if (!parseIsoLocal(start_date)) return alert('日期格式错误', '请使用 YYYY-MM-DD，例如 2026-05-04');
      const { schedules_created, start_date: first } = await studyPlanBoardApi
        .commitToSchedule({ plan_id: planId, start_date })
        .catch((error) => {
          // It may have been deleted meanwhile.
          onCommitted();
          throw error;
        });
      // The list reloads on its own, while onCommitted is awaited: the message comes after the
      // caller has its new data, and only if this screen is still in front.
      reloadShown(studyPlanBoardApi.list);
      onClose();
      await onCommitted();
      if (navigation.isFocused())
        alert('已写入日历', `已生成 ${schedules_created} 条日程，从 ${first ?? start_date} 开始`);
    },
    { failed: '提交失败' },
  );
  // A wish to close is ignored while the request runs.
  return (
    <BottomSheet visible={visible} onClose={() => busy || onClose()} title="选择计划起始日">
      <Form busy={busy} commit={run} />
    </BottomSheet>
  );
}

function Form({ busy, commit }: { busy: boolean; commit: (start: string) => void }) {
  const now = useNow();
  const today = formatDateKeyLocal(now);
  // On Wednesday 2026-05-06 these are 05-06, 05-07 and 05-11, the last being Monday 05-04 plus 7
  // days.
  const options = [
    { value: today, label: '今天' },
    { value: formatDateKeyLocal(daysAfter(now, 1)), label: '明天' },
    { value: formatDateKeyLocal(daysAfter(getMondayLocal(now), 7)), label: '下周一' },
  ];
  const [chosen, choose] = useState<string | null>(null);
  // Until something is chosen, the date follows today. An emptied field is '' and not null, so it
  // stays empty instead of jumping back to today.
  const start = chosen ?? today;
  return (
    <View style={styles.form}>
      <ThemedText type="hint">第一周从该日期对齐；任务默认按工作日分散排布（可在助手中调整偏好）</ThemedText>
      <ChipRow options={options} value={start} onChange={choose} />
      <TextField
        label="自定义（YYYY-MM-DD）"
        placeholder="2026-05-04"
        most={10}
        value={start}
        onChangeText={choose}
        readOnly={busy}
      />
      <Button title="确认安排" busy={busy} onPress={() => commit(start.trim())} />
    </View>
  );
}

const styles = StyleSheet.create({ form: { gap: 14, paddingHorizontal: 20, paddingTop: 8 } });
