import { ScrollView, StyleSheet } from 'react-native';
import { Card, ListRow, Screen, ThemedText, Toggle } from '@/components/ui';
import { HOME, openPath, startAt } from '@/lib/navigation';
import { device } from '@/lib/platform/device';
import { alert, confirm } from '@/lib/platform/dialog';
import { clearKept, showToursAgain } from '@/lib/preferences';
import { useAppPreferences } from '@/lib/theme/preferences';
import { useBusy } from '@/lib/use-busy';

/** How the app looks, and what it keeps on the device. */
export function PreferencesPage() {
  const { nightMode, largeFont, setNightMode, setLargeFont } = useAppPreferences();
  const tours = useBusy(async () => {
    const question = '将重新展示首页与课程详情的入门浮卡，确定继续？';
    if (!(await confirm('重新打开首页引导', question))) return;
    await showToursAgain();
    startAt(HOME);
  });
  const clearing = useBusy(
    async () => {
      if (!(await confirm('清除缓存', '确定要清除本地缓存数据吗？'))) return;
      await clearKept();
      alert('完成', '缓存已清除');
    },
    { failed: '清除缓存失败' },
  );
  return (
    <Screen title="功能设置">
      <ScrollView contentContainerStyle={styles.page}>
        <Card>
          <ListRow
            icon="moon-outline"
            title="夜间模式"
            subtitle="使用深色界面，与系统外观设置独立"
            right={<Toggle label="夜间模式" value={nightMode} onChange={setNightMode} />}
          />
          <ListRow
            divided
            icon="text-outline"
            title="字号增大"
            subtitle="整体界面与文字约放大 8%，便于阅读"
            right={<Toggle label="字号增大" value={largeFont} onChange={setLargeFont} />}
          />
        </Card>
        <Card>
          <ListRow
            icon="sparkles-outline"
            title="重新打开首页引导"
            subtitle="清除入门浮卡记录，回到首页重新展示新手引导"
            onPress={tours.run}
          />
          <ListRow
            divided
            icon="trash-outline"
            title="清除缓存"
            subtitle="清除本地缓存的数据"
            busy={clearing.busy}
            onPress={clearing.run}
          />
          <ListRow
            divided
            icon="color-palette-outline"
            title="色彩体系"
            subtitle="品牌色阶、语义色、文字与表面色（设计参考）"
            onPress={() => openPath('/my/color-system')}
          />
          <ListRow
            divided
            icon="information-circle-outline"
            title="当前版本"
            right={<ThemedText type="hint">{device.app_version || '—'}</ThemedText>}
          />
        </Card>
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { gap: 12, padding: 16 } });
