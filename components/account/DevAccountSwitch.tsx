import { router } from 'expo-router';
import { ScrollView, StyleSheet } from 'react-native';
import { Button, Card, Missing, Screen, ThemedText } from '@/components/ui';
import { loadable } from '@/lib/api/loadable';
import { DEBUG_ACCOUNT_SWITCH_ENABLED } from '@/lib/api/roots';
import { applyDevAuthSlot, clearDevAuthSlot, loadDevAuthSlot, saveDevAuthSlot } from '@/lib/api/session';
import { useLoad } from '@/lib/load';
import { HOME } from '@/lib/navigation';
import { type UserInfo, usePerson } from '@/lib/person';
import { alert, confirm, tell } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';

const formatUserBrief = (user: UserInfo | null | undefined) =>
  user ? `${user.nickname || user.phone || `ID ${user.id}`} · id=${user.id}` : '未登录';
const readSlot = loadable('debug slot', ({ slot }: { slot: number }) => loadDevAuthSlot(slot));

/** Changes between two sign-ins, for whoever tries the app as two people. */
export function DevAccountSwitch() {
  const person = usePerson();
  return (
    <Screen title="调试：切换账号">
      {DEBUG_ACCOUNT_SWITCH_ENABLED ? (
        <ScrollView contentContainerStyle={styles.page}>
          <ThemedText type="hint">仅供开发联调：登录凭证会保存在本机的两个槽位里。</ThemedText>
          <Card style={styles.card}>
            <ThemedText type="hint">当前会话</ThemedText>
            <ThemedText>{formatUserBrief(person)}</ThemedText>
          </Card>
          <Slot
            slot={1}
            title="槽位 1（建议存自己的账号）"
            hint="保存当前登录到此槽，再登录另一账号保存到槽位 2"
          />
          <Slot slot={2} title="槽位 2（建议存对方的账号）" hint="与槽位 1 各存一个账号后即可一键切换" />
        </ScrollView>
      ) : (
        <Missing title="当前构建未开启调试账号切换" description="" />
      )}
    </Screen>
  );
}

type SlotProps = { slot: number; title: string; hint: string };

function Slot({ slot, title, hint }: SlotProps) {
  const kept = useLoad(readSlot, { slot });
  const saving = useBusy(async () => {
    if (!(await saveDevAuthSlot(slot))) return alert('保存失败', '请先登录后再保存到槽位');
    await kept.reload();
    alert('已保存', `槽位 ${slot} 已写入当前登录态`);
  });
  const switching = useBusy(async () => {
    if (!kept.data) return alert('槽位为空', '请先用「保存当前登录」写入该槽位');
    if (!(await applyDevAuthSlot(slot))) return alert('切换失败', '请重试');
    tell('已切换', '将回到首页以刷新登录态', '确定').then(() => router.replace(HOME));
  });
  const clearing = useBusy(async () => {
    const sure = { yes: '清除', destructive: true };
    if (!(await confirm('清除槽位', `确定清空槽位 ${slot} 的本地快照？`, sure))) return;
    await clearDevAuthSlot(slot);
    await kept.reload();
  });
  const isBusy = saving.busy || switching.busy || clearing.busy;
  return (
    <Card style={styles.card}>
      <ThemedText style={styles.title}>{title}</ThemedText>
      <ThemedText type="hint">{hint}</ThemedText>
      <ThemedText type="hint">已存账号：{kept.data ? formatUserBrief(kept.data.user) : '（空）'}</ThemedText>
      <Button kind="soft" title="保存当前登录" disabled={isBusy} onPress={saving.run} />
      <Button title="切换到此账号" disabled={isBusy} onPress={switching.run} />
      <Button small kind="danger" title="清除槽位" disabled={isBusy} onPress={clearing.run} />
    </Card>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  card: { gap: 10, padding: 14 },
  title: { fontSize: 15, fontWeight: '700' },
});
