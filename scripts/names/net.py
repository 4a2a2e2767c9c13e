"""Learns the small net that reads a second time what the table of weights isn't sure of (main/privacy/nameNet.ts), and writes
data/net.br. `npm run names` must have written its lessons before. Needs numpy, jax and optax; takes about a quarter of an hour."""

import json
import pathlib
import subprocess
import sys

import jax
import jax.numpy as jnp
import numpy as np
import optax

PROJECT = pathlib.Path(__file__).parents[2]
LESSONS = PROJECT / "out/names"

LABELS = 7
WORD_PLACES = 512
# So many numbers describe a character, its word, and each character in the layers.
CHARACTER, WORD, WIDTH = 48, 16, 64
# The first layer sees so many characters before and behind, and each further one goes so far beyond them.
REACH, DISTANCES = 2, [1, 2, 4]
# What stands less often is like any other unknown character.
LEAST_SEEN = 8
# Texts are learnt from in pieces.
PIECE, OVERLAP, BATCH = 256, 32, 64
ROUNDS, STEP, DROPPED = 3, 4e-3, 0.1
# What one is in the file: its numbers have 16 bits, and so have those of the layers.
WEIGHT_UNIT, LAYER_UNIT = 1024, 256


def read_texts(name):
    rows = np.fromfile(LESSONS / f"{name}.bin", np.uint16).reshape(-1, 3).astype(np.int32)
    ends = np.flatnonzero(rows[:, 0] == 0)
    return rows, list(zip([0, *(ends[:-1] + 1)], ends))


def cut(spans):
    """The pieces of all texts, and how much of each has been in the piece before."""
    for start, end in spans:
        for at in range(start, end, PIECE - OVERLAP):
            yield at, min(end, at + PIECE), 0 if at == start else OVERLAP // 2
            if at + PIECE >= end:
                break


def batches(rows, pieces, random):
    """Pieces of about the same length together."""
    order = sorted(pieces, key=lambda piece: piece[1] - piece[0] + random.random() * 30)
    groups = [order[at : at + BATCH] for at in range(0, len(order), BATCH)]
    random.shuffle(groups)
    for group in groups:
        length = -(-max(end - start for start, end, _ in group) // 64) * 64
        batch = np.zeros((BATCH, length, 3), np.int32)
        counts = np.zeros((BATCH, length), np.float32)
        for index, (start, end, seen) in enumerate(group):
            batch[index, : end - start] = rows[start:end]
            counts[index, seen : end - start] = 1
        yield batch, counts


def create(characters, key):
    keys = iter(jax.random.split(key, 20))
    draw = lambda *shape, size: jax.random.normal(next(keys), shape) * size
    taps = 2 * REACH + 1
    return {
        "characters": draw(characters, CHARACTER, size=0.5),
        "words": draw(WORD_PLACES, WORD, size=0.5),
        "first": draw(taps, CHARACTER + WORD, WIDTH, size=(taps * (CHARACTER + WORD) / 4) ** -0.5),
        "layers": [draw(3, WIDTH, WIDTH, size=1.2 * (3 * WIDTH) ** -0.5) for _ in DISTANCES],
        "biases": jnp.zeros((len(DISTANCES) + 1, WIDTH)),
        "last": draw(WIDTH, LABELS, size=0.1),
        "lastBias": jnp.zeros(LABELS),
    }


def shift(layer, by):
    """Each place gets what stands `by` places further on."""
    if by == 0:
        return layer
    nothing = jnp.zeros_like(layer[:, : abs(by)])
    return jnp.concatenate([layer[:, by:], nothing] if by > 0 else [nothing, layer[:, :by]], 1)


def weigh(net, batch, key=None):
    """Beside the text nothing stands, and nothing speaks for anything."""
    inside = (batch[..., 0] > 0)[..., None]
    seen = jnp.concatenate([net["characters"][batch[..., 0]], net["words"][batch[..., 1]]], -1) * inside
    if key is not None:
        seen = drop(seen, key)
    layer = sum(shift(seen, tap - REACH) @ weights for tap, weights in enumerate(net["first"]))
    layer = jax.nn.relu(layer + net["biases"][0]) * inside
    for index, distance in enumerate(DISTANCES):
        before, same, behind = net["layers"][index]
        beside = shift(layer, -distance) @ before + layer @ same + shift(layer, distance) @ behind
        layer = jax.nn.relu(layer + beside + net["biases"][index + 1]) * inside
    if key is not None:
        layer = drop(layer, jax.random.fold_in(key, 1))
    return layer @ net["last"] + net["lastBias"]


def drop(layer, key):
    return layer * jax.random.bernoulli(key, 1 - DROPPED, layer.shape) / (1 - DROPPED)


def learn(rows, pieces, characters):
    random = np.random.default_rng(1)
    steps = ROUNDS * -(-len(pieces) // BATCH)
    optimizer = optax.adamw(optax.cosine_onecycle_schedule(steps, STEP), weight_decay=1e-3)
    net = create(characters, jax.random.PRNGKey(0))
    state = optimizer.init(net)

    def loss(net, batch, counts, key):
        shares = jax.nn.log_softmax(weigh(net, batch, key))
        return -(jnp.take_along_axis(shares, batch[..., 2:], -1)[..., 0] * counts).sum() / counts.sum()

    @jax.jit
    def step(net, state, batch, counts, key):
        error, gradient = jax.value_and_grad(loss)(net, batch, counts, key)
        change, state = optimizer.update(gradient, state, net)
        return optax.apply_updates(net, change), state, error

    done, mean = 0, 0
    for _ in range(ROUNDS):
        for batch, counts in batches(rows, pieces, random):
            net, state, error = step(net, state, batch, counts, jax.random.PRNGKey(done))
            done, mean = done + 1, mean * 0.99 + float(error) * 0.01
            if done % 500 == 0:
                print(f"{done} of {steps} steps, error {mean:.4f}", flush=True)
    return net


def measure(net, rows, spans):
    """How many names are seen as such, and how many other runs of characters are taken for one."""
    read = jax.jit(weigh)
    names = found = mistaken = 0
    for batch, _ in batches(rows, list(cut(spans)), np.random.default_rng(1)):
        is_name = np.asarray(read(net, batch)).argmax(-1) > 0
        labels = batch[..., 2]
        begins = np.isin(labels, [1, 3])
        names += begins.sum()
        found += (begins & is_name).sum()
        wrong = is_name & (labels == 0) & (batch[..., 0] > 0)
        mistaken += (wrong[:, 1:] & ~is_name[:, :-1]).sum()
    return f"{len(spans)} unknown texts: {found} of {names} persons and companies found, {mistaken} mistaken"


def pack(net, codes):
    """A line that tells which characters it knows, and then all numbers, as nameNet.ts wants them."""
    whole = lambda part, unit, kind="<i2": np.round(np.asarray(part) * unit).astype(kind).tobytes()
    packed = json.dumps(codes).encode() + b"\n"
    for weights, bias in zip(net["layers"], net["biases"][1:]):
        # Two rows of weights become one of pairs.
        packed += whole(weights.reshape(-1, 2, WIDTH).swapaxes(1, 2), WEIGHT_UNIT)
        packed += whole(bias, LAYER_UNIT * WEIGHT_UNIT, "<i4")
    packed += whole(net["biases"][0], LAYER_UNIT)
    for part in ("last", "lastBias", "first", "characters", "words"):
        packed += whole(net[part], WEIGHT_UNIT)
    return packed


def main():
    rows, spans = read_texts("known")
    unknown, unknown_spans = read_texts("unknown")
    counts = np.bincount(rows[:, 0], minlength=1 << 16)
    counts[0] = 0
    codes = np.flatnonzero(counts >= LEAST_SEEN)
    # 0 is what stands beside the text, and 1 an unknown character.
    numbers = np.ones(1 << 16, np.int32)
    numbers[codes] = np.arange(len(codes)) + 2
    numbers[0] = 0
    for part in (rows, unknown):
        part[:, 0] = numbers[part[:, 0]]
    net = learn(rows, list(cut(spans)), len(codes) + 2)
    print(measure(net, unknown, unknown_spans))
    compress = "process.stdout.write(zlib.brotliCompressSync(fs.readFileSync(0)))"
    packed = subprocess.run(["node", "-e", compress], input=pack(net, codes.tolist()), stdout=subprocess.PIPE, check=True)
    (PROJECT / "data/net.br").write_bytes(packed.stdout)


sys.exit(main())
