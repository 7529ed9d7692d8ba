import { ScrollView, StyleSheet } from 'react-native';
import { Card, Icon, ListRow, Screen, ThemedText } from '@/components/ui';
import { CONTACT_EMAIL, CONTACT_WECHAT_ID } from '@/lib/build';
import { copyText } from '@/lib/platform/copy';
import { alert } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';

const copy = (what: string, text: string) => async () =>
  (await copyText(text)) ? alert('已复制', `${what}已复制到剪贴板`) : alert('复制失败', '请稍后重试');

/** How to reach the makers. */
export function ContactPage() {
  const { mutedIcon } = usePalette();
  const copies = <Icon name="copy-outline" size={18} color={mutedIcon} />;
  return (
    <Screen title="联系我们">
      <ScrollView contentContainerStyle={styles.page}>
        <ThemedText type="hint">如有问题或合作意向，可通过以下方式联系：</ThemedText>
        <Card>
          <ListRow
            icon="mail-outline"
            title={CONTACT_EMAIL}
            subtitle="邮箱"
            right={copies}
            onPress={copy('邮箱', CONTACT_EMAIL)}
          />
          <ListRow
            divided
            icon="chatbubble-ellipses-outline"
            title={CONTACT_WECHAT_ID}
            subtitle="微信"
            right={copies}
            onPress={copy('微信号', CONTACT_WECHAT_ID)}
          />
        </Card>
        <ThemedText type="hint">添加微信时请备注来意，我们会在工作日内尽快回复。</ThemedText>
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { gap: 12, padding: 16 } });
