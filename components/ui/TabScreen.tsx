import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Column } from './Column';
import { TabScreenHeader } from './headers';
import { SmartKeyboardAvoidingView } from './SmartKeyboardAvoidingView';

type Props = { title: string; subtitle?: string; right?: ReactNode; children: ReactNode };

/**
 * The frame of a tab: its header, and its content in a column. The bar below minds the phone's lower edge. The view
 * that makes room for the keyboard has to fill the window from its top, or it would fall short by what lies above.
 */
export function TabScreen({ title, subtitle, right, children }: Props) {
  const { pageBackground, cardBackground, border, text, mutedIcon } = usePalette();
  return (
    <SmartKeyboardAvoidingView style={[styles.fill, { backgroundColor: pageBackground }]}>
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
    </SmartKeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
