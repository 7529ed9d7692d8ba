import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Column } from './Column';
import { TabScreenHeader } from './headers';

type Props = { title: string; right?: ReactNode; children: ReactNode };

/** The frame of a tab: its header, and its content in a column. The bar below minds the phone's lower edge. */
export function TabScreen({ title, right, children }: Props) {
  const { pageBackground, cardBackground, border, text } = usePalette();
  return (
    <View style={[styles.fill, { backgroundColor: pageBackground }]}>
      <TabScreenHeader
        title={title}
        right={right}
        backgroundColor={cardBackground}
        borderColor={border}
        textColor={text}
      />
      <Column style={styles.fill}>{children}</Column>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
