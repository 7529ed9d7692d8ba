import { UserProfilePage } from '@/components/profile/UserProfilePage';
import { Missing, Screen } from '@/components/ui';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function UserProfileScreen() {
  const id = useIdParam('userId');
  const nickname = useTextParam('nickname');
  const avatar = useTextParam('avatar');
  if (id) return <UserProfilePage key={id} {...{ id, nickname, avatar }} />;
  return (
    <Screen title="用户主页">
      <Missing title="用户不存在" />
    </Screen>
  );
}
