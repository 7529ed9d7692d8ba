import { StyleSheet, Text, type TextProps } from 'react-native';
import { legalPages } from '@/lib/api/roots';
import { openWebPage } from '@/lib/navigation';

type Props = { page: keyof typeof legalPages; text: string; style?: TextProps['style'] };

/** Opens the terms of service or the privacy policy from within a sentence. */
export const LegalLink = ({ page, text, style }: Props) => (
  <Text
    role="link"
    style={[styles.link, style]}
    onPress={(event) => {
      event.stopPropagation();
      openWebPage(legalPages[page]);
    }}
  >
    {text}
  </Text>
);

// Within a sentence this moves nothing, and leaves a finger more room.
const styles = StyleSheet.create({ link: { paddingVertical: 14 } });
