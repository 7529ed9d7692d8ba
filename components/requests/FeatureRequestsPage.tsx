import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipRow, HeaderButton, Screen } from '@/components/ui';
import { FEATURE_CATEGORIES } from '@/lib/requests/board';
import { FilterChip } from './FilterChip';
import { NewRequest } from './NewRequest';
import { RequestList } from './RequestList';

const CATEGORIES = [{ value: '', label: '全部' }, ...FEATURE_CATEGORIES];

/** Where learners wish for what the app should be able to do. */
export function FeatureRequestsPage() {
  const [category, setCategory] = useState('');
  const [sort, setSort] = useState<'votes' | 'newest'>('votes');
  const [isWriting, setWriting] = useState(false);
  const write = () => setWriting(true);
  return (
    <Screen title="需求广场" right={<HeaderButton kind="soft" icon="add" title="提需求" onPress={write} />}>
      <View style={styles.filters}>
        <ChipRow filled inset={16} options={CATEGORIES} value={category} onChange={setCategory} />
        <View role="radiogroup" aria-label="排序" style={styles.sorts}>
          <FilterChip
            icon="flame-outline"
            label="最热"
            isOn={sort === 'votes'}
            onPress={() => setSort('votes')}
          />
          <FilterChip
            icon="time-outline"
            label="最新"
            isOn={sort === 'newest'}
            onPress={() => setSort('newest')}
          />
        </View>
      </View>
      <RequestList
        filter={{ sort, limit: 50, ...(category ? { category } : { feature_only: true }) }}
        empty={{
          icon: 'bulb-outline',
          title: '还没有需求',
          description: '成为第一个提需求的人吧！',
          ctaLabel: '提交需求',
          onCtaPress: write,
        }}
      />
      <NewRequest
        categories={FEATURE_CATEGORIES}
        first="general"
        visible={isWriting}
        onClose={() => setWriting(false)}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  filters: { gap: 6, paddingHorizontal: 16, paddingTop: 12 },
  sorts: { flexDirection: 'row', gap: 6, justifyContent: 'flex-end' },
});
