# makes sounds/guide/*.ogg
"""/usr/bin/python3 guide.py : what the small robot says to the tips of the first matches, in content/sounds/guide.
flite speaks English, espeak-ng the others; the rest is his body."""
import subprocess, sys
from synth import *

# One sentence for each clip of TutorialVoiceData. The synthesiser's Thai is hard to follow: Thai players hear the
# English clips.
SENTENCES = dict(
    titleStartGame=(
        'Your first match! Get ready!', 'Trận đấu đầu tiên! Sẵn sàng nhé!', 'Pertandingan pertamamu! Bersiaplah!'
    ),
    changeWeapons=('Drag to another weapon.', 'Kéo sang vũ khí khác.', 'Geser ke senjata lain.'),
    fire=('An enemy! Take aim, and fire!', 'Có địch! Ngắm và bắn!', 'Ada musuh! Bidik dan tembak!'),
    knife=('Come close, and strike!', 'Tới gần và ra đòn!', 'Dekati, lalu tebas!'),
    hv_skill1=('Push everyone around you away!', 'Đẩy lùi mọi kẻ xung quanh!', 'Dorong semua di sekitarmu!'),
    hv_skill2=('Let arrows rain on them!', 'Trút mưa tên xuống chúng!', 'Hujani mereka dengan panah!'),
    hv_skill3=(
        'Throw a machine that heals your team.', 'Ném máy hồi máu cho cả đội.', 'Lempar mesin yang memulihkan timmu.'
    ),
    pt_skill1=('Put up your shield!', 'Bật khiên lên!', 'Pasang perisaimu!'),
    pt_skill2=('Run faster for a while.', 'Chạy nhanh hơn một lúc.', 'Lari lebih cepat sebentar.'),
    pt_skill3=('Dash into the enemy!', 'Lao vào địch!', 'Terjang musuhmu!'),
    st_skill1=(
        'Hide! Nobody will see you.', 'Tàng hình đi! Không ai thấy bạn.', 'Menghilanglah! Tak ada yang akan melihatmu.'
    ),
    st_skill2=('Rush forward, and cut!', 'Lao tới và chém!', 'Melesat dan tebas!'),
    st_skill3=('Throw a snare at them!', 'Ném bẫy vào chúng!', 'Lempar jerat ke mereka!'),
)
# name of the clips, voice, words a minute, pitch: higher, the tones of Vietnamese would shrink
VOICES = ('en', 'slt', 0, 0), ('vi', 'vi', 165, 60), ('id', 'id', 165, 85)

def spoken(text, voice, speed, height):
    """sox gives those of espeak-ng a smaller head: everything is a little higher, not faster"""
    say, head = (
        (['flite', '-voice', voice, '-t', text, '-o', '/dev/stdout'], []) if voice == 'slt'
        else (
            ['espeak-ng', '-v', voice, '-s', str(speed), '-p', str(height), '--stdout', text],
            ['speed', '1.14', 'tempo', '-s', '0.92'],
        )
    )
    wav = subprocess.run(say, check=True, stdout=subprocess.PIPE).stdout
    raw = subprocess.run(
        ['sox', '-v', '0.7', '-t', 'wav', '-', '-t', 'raw', '-e', 'signed', '-b', '16', '-', *head, 'rate', str(RATE)],
        input=wav, check=True, stdout=subprocess.PIPE,
    ).stdout
    return np.frombuffer(raw, '<i2') / 32768

def echoed(x, delay, k):
    """x sounds again and again after `delay`, each time k as loud: a tin chest that rings at 1 / delay"""
    n = round(delay * RATE)
    out = x.copy()
    for i in range(n, len(x), n):
        m = min(n, len(x) - i)
        out[i:i + m] += k * out[i - n:i - n + m]
    return out

def robot(x):
    """a little tin; more of it, or a buzz, costs words"""
    x = np.r_[band(x, 140, 9000), np.zeros(2000)]
    x = x / np.abs(x).max()
    return np.tanh(1.1 * (.8 * x + .12 * echoed(x, 1 / pitch('G4'), .4) + .08 * echoed(x, 1 / pitch('D5'), .4)))

def hello(seed):
    """he chirps before he speaks"""
    a, b = (('D5', 'G5'), ('G5', 'B5'), ('B5', 'G5'))[seed % 3]
    note = lambda f, d: osc(glide(f * .9, f, d, 2), shape=((1, 1), (2, .3), (3, .15))) * swell(d, .008)
    return mix((0, note(pitch(a), .07)), (.075, note(pitch(b), .09)))

if __name__ == '__main__':
    os.makedirs(os.path.join(OUT, 'guide'), exist_ok=True)
    for i, (name, texts) in enumerate(SENTENCES.items()):
        for text, (language, *voice) in zip(texts, VOICES):
            if sys.argv[1:] and f'{language}_{name}' not in sys.argv[1:]:
                continue
            x = robot(spoken(text, *voice))
            save(f'guide/{language}_{name}', trim(level(room(mix((0, hello(i), .18), (.20, x)), .06, .03), -17)), 2)
