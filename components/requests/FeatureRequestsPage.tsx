import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BottomSheet, Button, ChipRow, Screen, TextField, ThemedText } from '@/components/ui';
import { createPlatformRequest, getPlatformRequests } from '@/lib/api/requests';
import { reloadShown } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { FEATURE_CATEGORIES } from '@/lib/requests/board';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';
import { FilterChip } from './FilterChip';
import { RequestList } from './RequestList';

const BLANK = { title: '', description: '', category: 'general' };
const CATEGORIES = [{ value: '', label: '全部' }, ...FEATURE_CATEGORIES];

/** Where learners wish for what the app should be able to do. */
export function FeatureRequestsPage() {
  const [category, setCategory] = useState('');
  const [sort, setSort] = useState<'votes' | 'newest'>('votes');
  const [isWriting, setWriting] = useState(false);
  const write = async () => setWriting(await signedInFirst('需要登录', '登录后即可提交需求。'));
  return (
    <Screen title="需求广场" right={<Button small kind="soft" icon="add" title="提需求" onPress={write} />}>
      <View style={styles.filters}>
        <ChipRow filled inset={16} options={CATEGORIES} value={category} onChange={setCategory} />
        <View style={styles.sorts}>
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
      <NewRequest visible={isWriting} onClose={() => setWriting(false)} />
    </Screen>
  );
}

/** What was typed outlives the sheet, until it has been sent. */
function NewRequest({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const [draft, setDraft] = useState(BLANK);
  const { title, description, category } = draft;
  const sending = useBusy(
    async () => {
      if (!title.trim()) return alert('提示', '请填写需求标题');
      await createPlatformRequest.orThrow({
        title: title.trim(),
        description: description.trim(),
        category,
      });
      onClose();
      setDraft(BLANK);
      reloadShown(getPlatformRequests.orThrow);
      alert('提交成功', '感谢你的建议！我们会认真考虑每一条需求。');
    },
    { failed: '提交失败', otherwise: '请稍后重试' },
  );
  return (
    <BottomSheet
      visible={visible}
      title="提交新需求"
      onClose={onClose}
      foot={<Button title="提交需求" busy={sending.busy} onPress={sending.run} />}
    >
      <View style={styles.form}>
        <TextField
          label="需求标题 *"
          placeholder="用一句话描述你的需求"
          most={80}
          value={title}
          onChangeText={(title) => setDraft({ ...draft, title })}
        />
        <TextField
          multiline
          label="详细描述（可选）"
          placeholder="补充背景、使用场景或期望效果…"
          most={500}
          value={description}
          onChangeText={(description) => setDraft({ ...draft, description })}
        />
        <ThemedText style={styles.label}>分类</ThemedText>
        <ChipRow
          filled
          inset={20}
          options={FEATURE_CATEGORIES}
          value={category}
          onChange={(category) => setDraft({ ...draft, category })}
        />
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  filters: { gap: 6, paddingHorizontal: 16, paddingTop: 12 },
  sorts: { flexDirection: 'row', justifyContent: 'flex-end' },
  form: { gap: 12, paddingHorizontal: 20 },
  label: { fontSize: 14, fontWeight: '600' },
});
