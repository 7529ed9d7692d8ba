import { StyleSheet, View } from 'react-native';
import { ChipRow, type Option } from '@/components/ui';
import { openPath } from '@/lib/navigation';
import { SectionHead } from './SectionHead';

type Props = { chips: Option<string>[]; value: string; onChange: (value: string) => void };

/** Stands above all that the learner learns with, and narrows it down. */
export const FeedHead = ({ chips, value, onChange }: Props) => (
  <View style={styles.head}>
    <SectionHead title="我的学习内容" link="全部内容 ›" onPress={() => openPath('/files', { tab: 'all' })} />
    {chips.length ? (
      <View style={styles.chips}>
        <ChipRow options={chips} value={value} onChange={onChange} inset={16} />
      </View>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  head: { marginBottom: 8 },
  chips: { paddingHorizontal: 16, paddingTop: 2 },
});
