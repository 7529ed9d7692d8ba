import { Pressable, Text } from 'react-native';

export default function EmptyPage() {
  return (
    <Pressable role="button">
      <Text>开始</Text>
    </Pressable>
  );
}
