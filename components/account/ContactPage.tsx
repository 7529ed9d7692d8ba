import { ScrollView, StyleSheet } from 'react-native';
import { Card, ListRow, Screen, ThemedText } from '@/components/ui';
import { CONTACT_EMAIL, CONTACT_WECHAT_ID } from '@/lib/build';
import { copyText } from '@/lib/platform/copy';
import { alert } from '@/lib/platform/dialog';

const copy = (what: string, text: string) => async () =>
  (await copyText(text)) ? alert('已复制', `${what}已复制到剪贴板`) : alert('复制失败', '请稍后重试');

/** How to reach the makers. */
export function ContactPage() {
  return (
    <Screen title="联系我们">
      <ScrollView contentContainerStyle={styles.page}>
        <ThemedText type="hint">如有问题或合作意向，可通过以下方式联系：</ThemedText>
        <Card>
          <ListRow
            icon="mail-outline"
            title={CONTACT_EMAIL}
            subtitle="邮箱"
            label="复制邮箱"
            end="copy-outline"
            onPress={copy('邮箱', CONTACT_EMAIL)}
          />
          <ListRow
            divided
            icon="chatbubble-ellipses-outline"
            title={CONTACT_WECHAT_ID}
            subtitle="微信"
            label="复制微信号"
            end="copy-outline"
            onPress={copy('微信号', CONTACT_WECHAT_ID)}
          />
        </Card>
        <ThemedText type="hint">添加微信时请备注来意，我们会在工作日内尽快回复。</ThemedText>
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { gap: 12, padding: 16 } });
