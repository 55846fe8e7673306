import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/**
 * A TCP relay that holds everything back by half the round-trip time each way: requests, streams and WebSockets, of
 * workers too. Handshakes of TCP and TLS, which a real line adds, are not delayed.
 */
export async function startDistantLine(roundTripMs: number) {
  let targetPort = 0;
  const pass = (from: Socket, to: Socket) => {
    const later = (run: () => void) => setTimeout(run, roundTripMs / 2);
    from.on('data', (data) => later(() => to.write(data)));
    from.on('close', () => later(() => to.end()));
    from.on('error', () => to.destroy());
  };
  const server = createServer({ noDelay: true }, (near) => {
    const far = connect({ host: '127.0.0.1', port: targetPort, noDelay: true });
    pass(near, far);
    pass(far, near);
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return {
    /** Gives the flag that sends all that the browser asks for over this line, to that port. */
    leadTo(port: number) {
      targetPort = port;
      return `--host-resolver-rules=MAP * 127.0.0.1:${(server.address() as AddressInfo).port}`;
    },
    close: () => void server.close(),
  };
}
