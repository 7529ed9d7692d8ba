import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { Card, ListRow, Loaded, Screen, ThemedText } from '@/components/ui';
import { createNodeBankLink } from '@/lib/api/courses';
import { getMarketQuestionBanks } from '@/lib/api/discover';
import { useLoad } from '@/lib/load';
import { backTo, HOME, leaveFor, lessonAt } from '@/lib/navigation';
import { useIdParam } from '@/lib/route-params';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';

export default function SelectBankForNodePage() {
  const navigation = useNavigation();
  const node_id = useIdParam('nodeId');
  const banks = useLoad(getMarketQuestionBanks.orThrow, { limit: 50 });
  const [linked, setLinked] = useState(0);
  const { busy, run: link } = useBusy(
    async (bank_id: number) => {
      if (!node_id || !(await signedInFirst('请先登录', '登录后可关联题库'))) return;
      setLinked(bank_id);
      await createNodeBankLink.orThrow({ node_id, bank_id });
      if (navigation.isFocused()) leaveFor(lessonAt(node_id) ?? HOME);
    },
    { failed: '关联失败' },
  );
  return (
    <Screen title="选择题库关联" onBack={backTo(lessonAt(node_id))}>
      <Loaded load={banks}>
        {({ items }) => (
          <FlatList
            data={items}
            keyExtractor={({ id }) => String(id)}
            contentContainerStyle={styles.list}
            ListEmptyComponent={<ThemedText type="hint">暂无可用题库</ThemedText>}
            renderItem={({ item: { id, icon, title, question_count, category_name } }) => (
              <Card>
                <ListRow
                  left={<ThemedText style={styles.icon}>{icon || '📖'}</ThemedText>}
                  title={title}
                  subtitle={[`${question_count ?? 0} 题`, category_name].filter(Boolean).join(' · ')}
                  end="add-circle"
                  busy={busy && id === linked}
                  disabled={busy}
                  onPress={() => link(id)}
                />
              </Card>
            )}
          />
        )}
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({ list: { gap: 10, padding: 16 }, icon: { fontSize: 22, lineHeight: 28 } });
