import { Button } from '@/components/ui';

const TITLES = { continue: '继续学习', join: '加入学习', practice: '开始练习' };

type Props = { variant: keyof typeof TITLES; loading?: boolean; onPress: () => void };

/** What a course asks for next, at the foot of its page. */
export const DetailBottomBar = ({ variant, loading, onPress }: Props) => (
  <Button title={TITLES[variant]} busy={loading} onPress={onPress} />
);
