import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Column } from './Column';
import { TabScreenHeader } from './headers';
import { EmptyState } from './states';

/** Holds the place of a tab whose screen is still to come, with what is there of it already. */
export function ComingTab({ title, children }: { title: string; children?: ReactNode }) {
  const { pageBackground, cardBackground, border, text } = usePalette();
  return (
    <View style={[styles.page, { backgroundColor: pageBackground }]}>
      <TabScreenHeader title={title} backgroundColor={cardBackground} borderColor={border} textColor={text} />
      <Column style={styles.page}>
        {children}
        <View style={styles.middle}>
          <EmptyState icon="construct-outline" title="敬请期待" description="这里的内容正在准备中。" />
        </View>
      </Column>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 }, middle: { flex: 1, justifyContent: 'center' } });
