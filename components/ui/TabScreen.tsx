import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Column } from './Column';
import { TabScreenHeader } from './headers';

type Props = { title: string; subtitle?: string; right?: ReactNode; children: ReactNode };

/** The frame of a tab: its header, and its content in a column. The bar below minds the phone's lower edge. */
export function TabScreen({ title, subtitle, right, children }: Props) {
  const { pageBackground, cardBackground, border, text, mutedIcon } = usePalette();
  return (
    <View style={[styles.fill, { backgroundColor: pageBackground }]}>
      <TabScreenHeader
        title={title}
        subtitle={subtitle}
        right={right}
        backgroundColor={cardBackground}
        borderColor={border}
        textColor={text}
        subtitleColor={mutedIcon}
      />
      <Column style={styles.fill}>{children}</Column>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
