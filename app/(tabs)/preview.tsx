import { ScrollView, StyleSheet } from 'react-native';
import { Card, type IconName, ListRow, TabScreen } from '@/components/ui';
import { getMyQuestionBanks } from '@/lib/api/question-banks';
import { getCurrentUserId } from '@/lib/api/session';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { openLanding, openPath } from '@/lib/navigation';
import type { Screen } from '@/lib/screens';

const LINKS: { title: string; icon: IconName; path: Screen }[] = [
  { title: '内容管理', icon: 'folder-open-outline', path: '/files' },
  { title: '从百度网盘导入', icon: 'cloud-download-outline', path: '/baidu-netdisk' },
];
if (!IS_ANDROID_TEMP) LINKS.push({ title: '生成任务历史', icon: 'hourglass-outline', path: '/task-history' });

async function practise() {
  if (!(await getCurrentUserId())) return openLanding();
  const [bank] = await getMyQuestionBanks();
  openPath('/question-bank/practice', { id: bank?.id });
}

export default function HomeScreen() {
  return (
    <TabScreen title="首页">
      <ScrollView contentContainerStyle={styles.body}>
        <Card>
          {LINKS.map(({ title, icon, path }, place) => (
            <ListRow
              key={path}
              title={title}
              icon={icon}
              divided={place > 0}
              onPress={() => openPath(path)}
            />
          ))}
          <ListRow title="题库练习" icon="create-outline" divided onPress={practise} />
        </Card>
      </ScrollView>
    </TabScreen>
  );
}

const styles = StyleSheet.create({ body: { padding: 16 } });
