/*
 * Fills the page with an invitation to connect the netdisk, and its button pushes the page for
 * authorisation. `isExpired` changes only the title and the button's words; left out, it reads as
 * a first connection. The push leaves the current page on the stack to come back to.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { Button, Icon, ThemedText } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

/** Leads to the netdisk's own page, where the learner agrees. */
export function ConnectNetdisk({ isExpired }: { isExpired?: boolean }) {
  const { tint } = usePalette();
  return (
    <View style={styles.middle}>
      <Icon name="cloud-outline" size={64} color={tint} />
      <ThemedText type="title">{isExpired ? '授权已过期' : '连接百度网盘'}</ThemedText>
      <ThemedText type="hint" style={styles.hint}>
        授权后即可浏览你的网盘文件，单击即可一键导入到翎学
      </ThemedText>
      <Button
        icon="link-outline"
        title={isExpired ? '重新授权' : '连接百度网盘'}
        onPress={() => router.push('/baidu-netdisk/oauth')}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 32 },
  hint: { marginBottom: 8, textAlign: 'center' },
});
