import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, CenterCard, ThemedText } from '@/components/ui';
import { authApi, type MiniprogramBind } from '@/lib/api/account';
import { copyText } from '@/lib/platform/copy';
import { alert } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

const LIFETIME = 600;

/** The code with which the learner's account in the mini program becomes this one; each is new. */
export function useBinding() {
  const [isOpen, setOpen] = useState(false);
  const [code, setCode] = useState<MiniprogramBind | null>(null);
  const { busy, run: begin } = useBusy(
    async () => {
      setCode(null);
      setOpen(true);
      setCode(
        await authApi.initWechatMiniprogramBind().catch((error: unknown) => {
          setOpen(false);
          throw error;
        }),
      );
    },
    { failed: '获取绑定码失败' },
  );
  return { isOpen, code, busy, begin, close: () => busy || setOpen(false) };
}

const copy = async (code: string) =>
  (await copyText(code))
    ? alert('已复制', '请到微信小程序「我的 → 绑定 App 账号」中粘贴并完成绑定。')
    : alert('复制失败', '请稍后重试');

export function BindDialog({ isOpen, code, busy, begin, close }: ReturnType<typeof useBinding>) {
  const { softBackground } = usePalette();
  const minutes = Math.max(1, Math.round((code?.expires_in || LIFETIME) / 60));
  return (
    <CenterCard title="绑定微信小程序" visible={isOpen} onClose={close}>
      <ThemedText type="hint">
        打开微信内翎学小程序，进入「我的 → 绑定 App 账号」，输入下方绑定码并在约 {minutes} 分钟内确认。
      </ThemedText>
      <ThemedText selectable style={[styles.code, { backgroundColor: softBackground }]}>
        {code?.bind_token ?? '正在生成绑定码…'}
      </ThemedText>
      <Button title="复制绑定码" disabled={!code} onPress={() => code && copy(code.bind_token)} />
      <View style={styles.buttons}>
        <Button kind="soft" title="关闭" disabled={busy} onPress={close} style={styles.button} />
        <Button kind="soft" title="刷新绑定码" disabled={busy} onPress={begin} style={styles.button} />
      </View>
    </CenterCard>
  );
}

const styles = StyleSheet.create({
  code: {
    overflow: 'hidden',
    borderRadius: 10,
    padding: 12,
    fontSize: 18,
    fontWeight: '700',
    textAlign: 'center',
  },
  buttons: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
