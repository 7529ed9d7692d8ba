/*
 * Offers the default pictures as a radio group. It keeps no state: the parent passes the chosen
 * gender in and learns of a press through onChange.
 */
import { StyleSheet, View } from 'react-native';
import { Tap } from '@/components/ui';
import { Avatar } from '@/components/ui/Avatar';
import type { DefaultAvatarGender } from '@/lib/default-avatar';

/**
 * The const assertion keeps each value a literal, which lets it be passed on as a
 * DefaultAvatarGender.
 */
const PICTURES = [
  { value: 'female', label: '女性默认头像' },
  { value: 'male', label: '男性默认头像' },
] as const;

type Props = { gender: DefaultAvatarGender; onChange: (gender: DefaultAvatarGender) => void };

/** Which of the two shipped pictures stands for a learner without one of their own. */
export const AvatarChoice = ({ gender, onChange }: Props) => (
  <View role="radiogroup" aria-label="默认头像切换" style={styles.pictures}>
    {PICTURES.map(({ value, label }) => (
      <Tap
        key={value}
        role="radio"
        label={label}
        aria-checked={value === gender}
        onPress={() => onChange(value)}
        style={[styles.picture, value === gender && styles.picked]}
      >
        <Avatar gender={value} size={26} />
      </Tap>
    ))}
  </View>
);

/**
 * An unpicked picture has a transparent border of the same width, so picking one does not shift
 * the row.
 */
const styles = StyleSheet.create({
  pictures: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  picture: { borderRadius: 16, borderWidth: 2, borderColor: 'transparent' },
  picked: { borderColor: '#2563eb' },
});
