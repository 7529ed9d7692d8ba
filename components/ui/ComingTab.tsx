import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyState } from './states';
import { TabScreen } from './TabScreen';

/** Holds the place of a tab whose screen is still to come, with what is there of it already. */
export const ComingTab = ({ title, children }: { title: string; children?: ReactNode }) => (
  <TabScreen title={title}>
    {children}
    <View style={styles.middle}>
      <EmptyState icon="construct-outline" title="敬请期待" description="这里的内容正在准备中。" />
    </View>
  </TabScreen>
);

const styles = StyleSheet.create({ middle: { flex: 1, justifyContent: 'center' } });
