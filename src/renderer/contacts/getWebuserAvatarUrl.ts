type Person = { avatarUrl?: string | null };

/** A user's own picture may be known before the account's list of colleagues has it. */
export function getWebuserAvatarUrl(
  user: Person & { webUserId: string },
  webuser: (Person & { id: string }) | null | undefined,
): string | null {
  const ownPicture = webuser?.id === user.webUserId ? user.avatarUrl : null;
  return webuser?.avatarUrl || ownPicture || null;
}
