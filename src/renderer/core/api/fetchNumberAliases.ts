import { createApiClient } from '../http';

type AccountNumber = { number: string; endpointAlias?: string };

/** Those of the account's numbers that have been given a name. */
export async function fetchNumberAliases(): Promise<Required<AccountNumber>[]> {
  const client = await createApiClient();
  const { data } = await client.get<{ items?: AccountNumber[] } | undefined>('/v2/numbers');
  return (data?.items ?? []).flatMap(({ number, endpointAlias }) =>
    endpointAlias ? [{ number, endpointAlias }] : [],
  );
}
