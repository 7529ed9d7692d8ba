import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { DetailScreenHeader } from './headers';
import { SmartKeyboardAvoidingView } from './SmartKeyboardAvoidingView';
import { useSafeAreaInsets } from './safe-area';

type Props = {
  title: string;
  subtitle?: string;
  right?: ReactNode;
  /** Stays below the content, above the phone's edge and the keyboard. */
  foot?: ReactNode;
  onBack?: () => void;
  /** The page's colour, where it isn't the usual one. */
  color?: string;
  /** Without a header, while something in it fills the window. */
  bare?: boolean;
  children: ReactNode;
};

/** The frame of a screen that lies on another: header, content, foot, safe edges. */
export function Screen({ title, subtitle, right, foot, onBack, color, bare, children }: Props) {
  const { pageBackground, cardBackground, border, text, mutedIcon } = usePalette();
  const { bottom } = useSafeAreaInsets();
  return (
    <SmartKeyboardAvoidingView style={[styles.fill, { backgroundColor: color ?? pageBackground }]}>
      {bare ? null : (
        <DetailScreenHeader
          title={title}
          subtitle={subtitle}
          right={right}
          onBack={onBack}
          backgroundColor={cardBackground}
          borderColor={border}
          textColor={text}
          subtitleColor={mutedIcon}
        />
      )}
      <View style={styles.fill}>{children}</View>
      {foot ? (
        <View
          style={[
            styles.foot,
            { paddingBottom: bottom + 12, backgroundColor: cardBackground, borderColor: border },
          ]}
        >
          {foot}
        </View>
      ) : null}
    </SmartKeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  foot: { paddingHorizontal: 16, paddingTop: 12, borderTopWidth: StyleSheet.hairlineWidth },
});
